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
import { showTextToast } from '../toast/toasts';
import { BaseViewModel } from './BaseViewModel';

/** A model around one `ViewState`: whatever `load` resolves with, or what it failed with. */
export abstract class PagedListViewModel<Data> extends BaseViewModel {
  viewState: ViewState<Data> = newInitialViewState();
  isBusy = false;
  /** The newest load says nothing of a failure. */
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
   * Starts over, also while another load is running: its answer may belong to an old filter and is
   * dropped. Without `showLoading` the present data stays on the screen until the new one is here.
   */
  readonly reloadViewState = async ({ showLoading = true } = {}): Promise<void> => {
    if (showLoading) this.setViewStateLoading();
    await this.startLoad(() => this.load());
  };

  /** For a pull: what is shown stays until the new data is here. */
  readonly refresh = (): Promise<void> => this.reloadViewState({ showLoading: false });

  /**
   * For a refresh that the person hasn't asked for, as after an action or on coming back to a tab: a failure
   * keeps what is shown and says nothing.
   */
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

  /** Takes whatever was thrown, or a text for the person. */
  setViewStateFailed(error: unknown): void {
    this.viewState = failedViewStateFromError(error);
    this.notify();
  }

  /** A refresh that fails leaves what it was to replace. */
  protected handleLoadError(error: unknown): void {
    const hasContent = this.viewState.state === 'success' && !isViewStateEmpty(this.viewState);
    if (!hasContent) this.setViewStateFailed(error);
    else if (!this.isQuiet) showTextToast(describeRpcError(error));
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
