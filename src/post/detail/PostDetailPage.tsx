/*
 * Renders a post's page from a view model built out of the route arguments. A failed state gives
 * an error view whose retry is `load`. Otherwise the loaded data, or else the preview from the
 * route, fills the body and the join bar, and with neither of them a skeleton takes their place.
 * Later reloads go through `refresh`, which leaves the present content standing until the answer
 * is in.
 */
import { useEffect } from 'react';
import { useEveryAppearance, usePageInSight } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import { followChanges } from '#/services/changes';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { Page } from '#/widgets/controls/Page';
import { ErrorStateView } from '#/widgets/stateViews/ErrorStateView';
import { usePageViewModel, useValue } from '#/widgets/viewModel/hooks';
import type { PostDetailRouteArgs } from '../routes';
import { participantsSummaries } from '../shared/campaignFacts';
import {
  contactOrganiser,
  manageCampaign,
  shareCampaignToWeChat,
  shareOrReport,
} from './campaignActions';
import { JoinBar } from './joining/JoinBar';
import { PostDetailAppBar } from './PostDetailAppBar';
import { PostDetailBody } from './PostDetailBody';
import { PostDetailSkeleton } from './PostDetailSkeleton';
import { PostDetailViewModel } from './PostDetailViewModel';
import { enterPartyChat } from './partyChat';

export default function PostDetailPage({ args }: PageProps<PostDetailRouteArgs>) {
  const model = usePageViewModel(() => new PostDetailViewModel(args));
  const { detail, joinStatuses, otherCampaigns, load, refresh } = model;
  // Other people sign up meanwhile, and the user may have signed up on another page.
  useEveryAppearance(refresh);
  // Before the first response the id is undefined, so a change that names a post can't match yet.
  useRefreshWhileSeen(detail.data?.post.id, refresh);
  // The loaded id wins over the one from the route. If it differs, the effect below first cleans
  // up for the old id.
  const postId = detail.data?.post.id ?? args.postId;
  // Afterwards, the cards beneath show the same participants as this page.
  useEffect(() => () => participantsSummaries.forget(postId), [postId]);
  const managedClubs = useValue(getService(UserStateService).managedClubs);

  // Comes before the preview, so a failed first load shows the error even if a tapped card
  // supplied data. A failed refresh after a success doesn't end up here, because the view model
  // then keeps its successful state.
  if (detail.state === 'failed') {
    return (
      <Page bar={<PostDetailAppBar />}>
        <ErrorStateView failure={detail} onRetry={load} />
      </Page>
    );
  }

  // Show the data of the tapped card until the first response.
  const known = detail.data ?? args.preview;
  if (!known) {
    return (
      <Page bar={<PostDetailAppBar />}>
        <PostDetailSkeleton />
      </Page>
    );
  }

  const { post, campaign } = known;
  // Undefined while just the preview is shown, so the body can tell groups still loading from an
  // empty list; the join bar gets an empty list instead.
  const groups = detail.data?.groups;
  // Decided by the club, not by the author: whoever manages the post's club gets the organiser's
  // actions.
  const isOrganiser = managedClubs.some(({ clubId }) => clubId === post.clubId);
  return (
    <>
      <Page bar={<PostDetailAppBar author={post.author} onMore={() => shareOrReport(known)} />}>
        <PostDetailBody
          post={post}
          campaign={campaign}
          groups={groups}
          otherCampaigns={otherCampaigns}
          onManageGroup={isOrganiser ? model.manageGroup : undefined}
        />
      </Page>
      <JoinBar
        detail={{ post, campaign, groups: groups ?? [] }}
        joinStatuses={joinStatuses}
        onReload={refresh}
        onEnterPartyChat={() => enterPartyChat(post, model.requireJoinStatuses)}
        onContact={() => contactOrganiser(post)}
        onShare={() => shareCampaignToWeChat(known)}
        onManage={isOrganiser ? () => manageCampaign(known, refresh) : undefined}
      />
    </>
  );
}

/** The response to an order may arrive after its page was closed, while this page is already in front. */
function useRefreshWhileSeen(postId: string | undefined, refresh: () => unknown): void {
  const isInSight = usePageInSight();
  useEffect(() => {
    if (!isInSight) return;
    // React takes the returned value as the cleanup, which runs when the page goes out of sight,
    // the post changes or the page unmounts.
    return followChanges(({ subject, id }) => {
      // A campaign's change carries the id of its post; cancelling a campaign sends it that way
      // too.
      if (subject === 'campaign' && id === postId) refresh();
    });
  }, [isInSight, postId, refresh]);
}
