/*
 * Combines three sources on the message tab: club summaries from a shared service, participation
 * messages, and the paged conversations. The first two are treated as notices and reloaded
 * together, while the conversations follow the chat client and are loaded again only after a
 * failure or on request. Returning to the page, a regained connection and a failure all lead to
 * the same catch-up. A repeated tap on the tab scrolls the list to its start.
 */
import { useEffect, useEffectEvent, useRef } from 'react';
import { showCampaignsOfCity } from '#/feed/routes';
import { useRefreshOnReturn } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import type { ChatConversation } from '#/platform/chat/chatTypes';
import { ImService } from '#/services/imService';
import { getService } from '#/services/locator';
import type { MainTabModel } from '#/services/mainTabs';
import { UserStateService } from '#/services/userState';
import { Page } from '#/widgets/controls/Page';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { AppImage } from '#/widgets/image/AppImage';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { RefreshableListView } from '#/widgets/list/RefreshableListView';
import { findScroller } from '#/widgets/list/scroller';
import { scrollSmoothly } from '#/widgets/list/scrollSmoothly';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { ErrorStateView } from '#/widgets/stateViews/ErrorStateView';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { usePageViewModel, useValue } from '#/widgets/viewModel/hooks';
import { ClubMessageRows } from './ClubMessageRows';
import { ConversationListModel } from './ConversationListModel';
import { ConversationRow } from './ConversationRow';
import styles from './messageTab.module.css';
import { NotificationPrompt } from './NotificationPrompt';
import {
  ParticipationMessagesEntry,
  ParticipationMessagesViewModel,
} from './ParticipationMessagesEntry';

const scrollToTopMs = 150;
/**
 * Defined outside the component, so the list receives the same function on every render.
 */
const getKey = ({ id }: ChatConversation) => id;

/** All messages to the user: from the platform, from their clubs, from other people. */
export default function MessageTabPage({ args: { selection } }: PageProps<MainTabModel>) {
  const { clubMessages, refreshClubMessages } = getService(UserStateService);
  const isConnected = useValue(getService(ImService).isConnected);
  const clubs = useValue(clubMessages);
  const participation = usePageViewModel(() => new ParticipationMessagesViewModel());
  // Also handed to the conversation model, which calls it when conversations are deleted.
  const refreshNotices = () => Promise.all([refreshClubMessages(), participation.refreshQuietly()]);
  const conversations = usePageViewModel(() => new ConversationListModel(refreshNotices));
  // One failed source is enough to set this. It turns false again only when none of the three is
  // failed.
  const isFailed = [clubs, participation.viewState, conversations.viewState].some(
    ({ state }) => state === 'failed',
  );
  const top = useRef<HTMLDivElement>(null);

  /** Conversations need no refresh, since the chat reports their changes. */
  function catchUp() {
    // Not awaited, so the returned promise covers only the notices.
    if (conversations.viewState.state === 'failed') void conversations.refreshQuietly();
    return refreshNotices();
  }

  useEffect(() => void refreshClubMessages(), [refreshClubMessages]);
  // An effect event calls the catchUp of the latest render without being a dependency. As a
  // dependency, the function would be new on each render and would run the effect each time.
  const loadMissing = useEffectEvent(catchUp);
  // Retries once after a failure, and when the network returns. Quietly: a loading state would cause endless retries.
  useEffect(() => {
    // If the retry fails too and isFailed stays true, the dependencies are unchanged and the
    // effect doesn't run again. Going offline and online changes isConnected and allows another
    // attempt.
    if (isConnected && isFailed) void loadMissing();
  }, [isConnected, isFailed]);
  useRefreshOnReturn(() => {
    // Comes first because it needs no network: the dates are corrected even if the requests fail.
    conversations.showToday();
    return catchUp();
  });
  // The result of subscribe is returned as the cleanup of the effect, so it has to be the function
  // that ends the subscription.
  useEffect(
    () =>
      selection.subscribe(() => {
        // The selection also notifies when the tab changes or is tapped once, and retapped is then
        // undefined. Only a repeated tap on this tab passes.
        const isMeant = selection.getValue().retapped === 'messages';
        // The ref is null while NotificationPrompt holds its children back, and there is nothing
        // to scroll then.
        if (isMeant && top.current) scrollSmoothly(findScroller(top.current), 0, scrollToTopMs);
      }),
    [selection],
  );

  // Unlike catchUp, a pull reloads the conversations even if they haven't failed.
  const refresh = () => Promise.all([refreshNotices(), conversations.refresh()]);
  return (
    <Page bar={<PageAppBar title="消息" hasBackButton={false} className={styles.bar} />}>
      <RefreshableListView onRefresh={refresh}>
        <NotificationPrompt>
          <div ref={top} className={styles.notices}>
            <ParticipationMessagesEntry model={participation} />
            <ClubMessageRows />
          </div>
          <PagedItemList
            model={conversations}
            row={ConversationRow}
            getKey={getKey}
            className={styles.list}
            loading={
              <Skeleton count={8}>
                <MessageRowSkeleton />
              </Skeleton>
            }
            empty={
              <EmptyStateView
                title="还没聊过天"
                message="聊天，是Peltra的第一步～"
                buttonText="去找人一起玩"
                onAction={showCampaignsOfCity}
              />
            }
            error={
              <ErrorStateView
                failure={conversations.viewState}
                onRetry={() => {
                  // The notices load alongside, and only the conversations decide how the retry
                  // ends.
                  void refreshNotices();
                  return conversations.reloadViewState();
                }}
              />
            }
          />
        </NotificationPrompt>
      </RefreshableListView>
    </Page>
  );
}

/**
 * Has the same classes and picture size as a loaded row, so little moves when the conversations
 * replace it.
 */
function MessageRowSkeleton() {
  return (
    <div className={styles.row}>
      <AppImage src={undefined} width={48} height={48} radius="circle" />
      <div className={styles.text}>
        <div className={styles.line}>
          <span className={styles.name}>
            <SkeletonText width={120} />
          </span>
        </div>
        <div className={styles.line}>
          <SkeletonText width={200} />
        </div>
      </div>
    </div>
  );
}
