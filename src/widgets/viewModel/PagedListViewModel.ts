import { LoadOrder } from '#/data/LoadOrder';
import {
  describeRpcError,
  failedViewStateFromError,
  isViewStateEmpty,
  newInitialViewState,
  newLoadingViewState,
  newSuccessViewState,
  type ViewState,
} from '#/data/viewState';
import { waitForRest } from '#/navigation/rest';
import { showLoadFailure, showTextToast } from '../toast/toasts';
import { BaseViewModel } from './BaseViewModel';

/** A model with one `ViewState`: the result or the error of `load`. */
export abstract class PagedListViewModel<Data> extends BaseViewModel {
  viewState: ViewState<Data> = newInitialViewState();
  isBusy = false;
  /** True if each failed load shows a toast, also beside the failed state of the page. */
  protected readonly hasFailureToast: boolean = false;
  /** True when the newest load must not show a toast on failure. */
  private isQuiet = false;
  private readonly loads = this.track(new LoadOrder());

  protected abstract load(): Promise<Data>;

  override onStart(): void {
    this.reloadViewState();
  }

  /** Does nothing while a load is running. */
  async runPageLoad(): Promise<void> {
    if (!this.isBusy) await this.startLoad(() => this.load());
  }

  /**
   * Starts over even if a load is running. The older answer is dropped, since it may belong to an old filter. With
   * `showLoading: false` the current data stays visible until the new data has arrived.
   */
  readonly reloadViewState = async ({ showLoading = true } = {}): Promise<void> => {
    if (showLoading) this.setViewStateLoading();
    await this.startLoad(() => this.load());
  };

  /** For pull-to-refresh: the current data stays visible until the new data has arrived. */
  readonly refresh = (): Promise<void> => this.reloadViewState({ showLoading: false });

  /** For a refresh that the user didn't ask for. A failure keeps the current data and shows no toast. */
  readonly refreshQuietly = (): Promise<void> =>
    this.startLoad(() => this.load(), { isQuiet: true });

  setViewStateLoading(): void {
    this.viewState = newLoadingViewState();
    this.notify();
  }

  setViewStateSuccess(data: Data): void {
    this.viewState = newSuccessViewState(data);
    this.notify();
  }

  /** `error` is any thrown value, or a text for the user. */
  setViewStateFailed(error: unknown): void {
    this.viewState = failedViewStateFromError(error);
    this.notify();
  }

  protected get hasContent(): boolean {
    return this.viewState.state === 'success' && !isViewStateEmpty(this.viewState);
  }

  /** A failed refresh keeps the current data. */
  protected handleLoadError(error: unknown): void {
    const { hasContent } = this;
    if (!hasContent) this.setViewStateFailed(error);
    if (this.isQuiet) return;
    if (this.hasFailureToast) showLoadFailure();
    else if (hasContent) showTextToast(describeRpcError(error));
  }

  protected async startLoad(load: () => Promise<Data>, { isQuiet = false } = {}): Promise<void> {
    const isNewest = this.loads.begin();
    this.isBusy = true;
    this.isQuiet = isQuiet;
    try {
      const data = await load();
      await waitForRest();
      if (isNewest()) this.setViewStateSuccess(data);
    } catch (error) {
      if (isNewest()) this.handleLoadError(error);
    } finally {
      if (isNewest()) this.isBusy = false;
    }
  }
}
