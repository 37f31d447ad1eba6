/*
 * Draws the message tab, with an entry for participation messages above one row for each club
 * summary. The summaries live in a shared service and are only observed here, while the
 * participation model is obtained through the page's own hook. Mounting the page requests the
 * summaries. Pulling the list or returning to the page reloads both sources together.
 */
import { timestampDate } from '@bufbuild/protobuf/wkt';
import { useEffect } from 'react';
import { openClubMessages } from '#/club/routes';
import { ClubBadge } from '#/club/shared/ClubBadge';
import { showCampaignsOfCity } from '#/feed/routes';
import { usePageReturn } from '#/navigation/pageHooks';
import type { ListClubMessageSummaryResponse_Item } from '#/proto/gen/peltra/club_pb';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { Page } from '#/widgets/controls/Page';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { formatConversationTime } from '#/widgets/format/dateTime';
import { AppImage } from '#/widgets/image/AppImage';
import { RefreshableListView } from '#/widgets/list/RefreshableListView';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { CountBadge } from '#/widgets/text/CountBadge';
import { usePageViewModel, useValue } from '#/widgets/viewModel/hooks';
import { ViewStateView } from '#/widgets/viewModel/ViewModelHost';
import styles from './messageTab.module.css';
import {
  ParticipationMessagesEntry,
  ParticipationMessagesViewModel,
} from './ParticipationMessagesEntry';

export default function MessageTabPage() {
  // The function is taken off its service, so it has to work without "this". It is also a
  // dependency of the effect below: if its identity changed with each render, each render would
  // start another load.
  const { clubMessages, refreshClubMessages } = getService(UserStateService);
  const messages = useValue(clubMessages);
  const participation = usePageViewModel(() => new ParticipationMessagesViewModel());
  // An effect may return only a cleanup function, so void drops the promise.
  useEffect(() => void refreshClubMessages(), [refreshClubMessages]);

  // Resolves when both requests have finished, and rejects as soon as one of them does.
  const refresh = () => Promise.all([refreshClubMessages(), participation.refresh()]);
  usePageReturn(refresh);
  // A retry inside the state view reloads only the club summaries, while a pull reloads the
  // participation messages too. Loaded data without items leads to the invitation instead of an
  // empty list.
  return (
    <Page bar={<PageAppBar title="消息" hasBackButton={false} className={styles.bar} />}>
      <RefreshableListView onRefresh={refresh}>
        <ParticipationMessagesEntry model={participation} />
        <ViewStateView
          viewState={messages}
          onRetry={refreshClubMessages}
          loading={
            <Skeleton count={4}>
              <MessageRowSkeleton />
            </Skeleton>
          }
        >
          {({ items }) =>
            items.length > 0 ? (
              <ul className={styles.list}>
                {items.map((item) => (
                  <ClubMessageSummaryRow key={item.club?.clubId} item={item} />
                ))}
              </ul>
            ) : (
              <EmptyStateView
                title="还没聊过天"
                message="聊天，是Peltra的第一步～"
                buttonText="去找人一起玩"
                onAction={showCampaignsOfCity}
              />
            )
          }
        </ViewStateView>
      </RefreshableListView>
    </Page>
  );
}

/**
 * Shows one club as a button that opens its messages. React writes the boolean data-unread as the
 * text "true" or "false", so the attribute is present in both cases and a style has to match its
 * value. A summary without a time gets no time element.
 */
function ClubMessageSummaryRow({ item }: { item: ListClubMessageSummaryResponse_Item }) {
  const { club, messageCount, content, messageTime } = item;
  // The club may be missing. All three defaults then apply, so the row is drawn with a blank name
  // instead of throwing.
  const { clubId = '', nickname = '', avatarUrl = '' } = club ?? {};

  const open = () => openClubMessages({ clubID: clubId, clubName: nickname, clubLogo: avatarUrl });

  return (
    <li>
      <button type="button" className={styles.row} onClick={open}>
        <AppImage src={avatarUrl} width={48} height={48} radius="circle" />
        <span className={styles.text}>
          <span className={styles.line}>
            <span className={styles.name}>{nickname}</span>
            <ClubBadge />
            <span className={styles.count}>
              <CountBadge count={messageCount} overflow="numberPlus" />
            </span>
          </span>
          <span className={styles.line}>
            <span className={styles.content} data-unread={messageCount > 0}>
              {content}
            </span>
            {messageTime && (
              <time>{formatConversationTime(timestampDate(messageTime), new Date())}</time>
            )}
          </span>
        </span>
      </button>
    </li>
  );
}

/**
 * Reuses the classes and the 48 pixel picture of a loaded row, so the layout stays close to the
 * final one when the data arrives. The outer element is a div because there is nothing to open
 * yet.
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
