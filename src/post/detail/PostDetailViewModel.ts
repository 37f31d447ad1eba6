/*
 * Holds what the post page shows and loads it in stages: first the detail, then the sign-up
 * statuses of its groups and, independently, the club's other campaigns. `load` goes back to the
 * loading state before it calls `refresh`, which leaves the old content in place. The runs share
 * one load order, so an overtaken run writes neither detail nor statuses. Fields are set first and
 * `notify` follows.
 */
import { LoadOrder } from '#/data/LoadOrder';
import { newLoadingViewState, type ViewState, wrapAsViewState } from '#/data/viewState';
import { waitForRest } from '#/navigation/rest';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import type { PostDetailRouteArgs } from '../routes';
import type { CampaignItem } from '../shared/campaignItem';
import type { CampaignGroup } from '../shared/campaignQueries';
import { loadOtherClubCampaigns } from './otherCampaigns';
import {
  loadAllJoinStatuses,
  loadJoinStatuses,
  loadPostDetailData,
  type ParticipantStatusBundle,
  type PostDetailData,
} from './postDetailData';

export class PostDetailViewModel extends BaseViewModel {
  detail: ViewState<PostDetailData> = newLoadingViewState();
  /** The person's sign-up status in each group. */
  joinStatuses: ViewState<ParticipantStatusBundle> = newLoadingViewState();
  otherCampaigns: readonly CampaignItem[] = [];
  /**
   * Tracked by the base class, so that answers still under way at `dispose` count as outdated.
   */
  private readonly loads = this.track(new LoadOrder());

  constructor(private readonly args: PostDetailRouteArgs) {
    super();
  }

  readonly load = (): Promise<void> => {
    this.detail = newLoadingViewState();
    this.joinStatuses = newLoadingViewState();
    this.notify();
    return this.refresh();
  };

  /** Reloads, and keeps the old content on the screen meanwhile. */
  readonly refresh = async (): Promise<void> => {
    const isNewest = this.loads.begin();

    const detail = await wrapAsViewState(loadPostDetailData(this.args));
    const campaignIds = detail.data?.groups.map(({ campaignInfo }) => campaignInfo.id);
    // Starts before the wait below, so the request runs during the transition. Wrapping it at once
    // keeps a failure in that time from becoming an unhandled rejection. Without a detail there
    // are no ids and no request.
    const statuses = campaignIds && wrapAsViewState(loadJoinStatuses(campaignIds));
    // Keeps new content from being drawn while the page is still moving.
    await waitForRest();
    if (!isNewest()) return;
    // A failure is stored only if there is no earlier success to keep: success then failure keeps
    // the old data, loading then failure shows the failure.
    if (detail.state === 'success' || this.detail.state !== 'success') this.detail = detail;
    this.notify();
    if (detail.data) void this.loadOtherCampaigns(detail.data);

    if (!statuses) return;
    const joinStatuses = await statuses;
    // Asked again, because another run may have begun while the statuses were awaited.
    if (!isNewest()) return;
    // Unlike the detail, a failure replaces earlier statuses, and the join button then offers to
    // reload.
    this.joinStatuses = joinStatuses;
    this.notify();
  };

  /** Asks again unless the person is known to be on board: their group may have ended. */
  readonly requireJoinStatuses = async (): Promise<ViewState<ParticipantStatusBundle>> => {
    const isOnBoard = this.joinStatuses.data?.statuses.items.some(({ isJoined }) => isJoined);
    return isOnBoard ? this.joinStatuses : wrapAsViewState(loadAllJoinStatuses(this.args));
  };

  /** Reloads afterwards: the organiser may have removed participants. */
  readonly manageGroup = async ({ campaignInfo }: CampaignGroup): Promise<void> => {
    const { post } = this.detail.data ?? {};
    // With nothing but the preview on the screen there is no loaded post, and the call does
    // nothing.
    if (!post) return;
    const { showParticipantsSheet } = await import('../participants/ParticipantsSheet');
    await showParticipantsSheet(campaignInfo.id, post);
    void this.refresh();
  };

  private async loadOtherCampaigns({ post }: PostDetailData): Promise<void> {
    const { data } = await wrapAsViewState(loadOtherClubCampaigns(post));
    // After a failure the earlier list stays.
    if (!data) return;
    this.otherCampaigns = data;
    this.notify();
  }
}
