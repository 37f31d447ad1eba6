import { newLoadingViewState, type ViewState, wrapAsViewState } from '#/data/viewState';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import type { PostDetailRouteArgs } from '../routes';
import {
  loadJoinStatuses,
  loadPostDetailData,
  type ParticipantStatusBundle,
  type PostDetailData,
} from './postDetailData';

/** What arrives faster waits, so that the page doesn't change while it still slides in. */
const shortestLoadingMs = 250;

export class PostDetailViewModel extends BaseViewModel {
  detail: ViewState<PostDetailData> = newLoadingViewState();
  /** How the person stands with each group; asked for when the groups are known. */
  joinStatuses: ViewState<ParticipantStatusBundle> = newLoadingViewState();
  private lastLoad = 0;

  constructor(private readonly args: PostDetailRouteArgs) {
    super();
  }

  override onStart(): void {
    this.load();
  }

  readonly load = async (): Promise<void> => {
    this.detail = newLoadingViewState();
    this.joinStatuses = newLoadingViewState();
    this.notify();
    const pause = new Promise((resolve) => setTimeout(resolve, shortestLoadingMs));
    await this.fetch(pause);
  };

  /** Asks anew while what is known stays in view, for instance after signing up. */
  readonly refresh = (): Promise<void> => this.fetch();

  private async fetch(pause?: Promise<unknown>): Promise<void> {
    const load = ++this.lastLoad;
    const isLate = () => this.isDisposed || load !== this.lastLoad;

    const { postId, campaignId } = this.args;
    const detail = await wrapAsViewState(loadPostDetailData(postId, campaignId));
    await pause;
    if (isLate()) return;
    if (detail.state === 'success' || this.detail.state !== 'success') this.detail = detail;
    this.notify();
    if (this.detail.state !== 'success') return;

    const campaignIds = this.detail.data.groups.map(({ campaignInfo }) => campaignInfo.id);
    const statuses = await wrapAsViewState(loadJoinStatuses(campaignIds));
    if (isLate()) return;
    this.joinStatuses = statuses;
    this.notify();
  }
}
