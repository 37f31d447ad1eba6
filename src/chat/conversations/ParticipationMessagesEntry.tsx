/*
 * Renders one tappable row with an unread badge and a one-line preview of the first record. The
 * view model fetches both in a single request, and the row reads them from its view state. A tap
 * opens the message route and then refreshes the same model, so the badge follows what was read
 * there.
 */
import { Bell } from 'lucide-react';
import { peltraClient } from '#/data/clients';
import { openRoute } from '#/navigation/openRoute';
import { myOrderMessagesRoute } from '#/profile/routes';
import type { GetParticipatedRecordUnreadCountResponse } from '#/proto/gen/peltra/participant_pb';
import { CountBadge } from '#/widgets/text/CountBadge';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import styles from './messageTab.module.css';

export class ParticipationMessagesViewModel extends PagedListViewModel<GetParticipatedRecordUnreadCountResponse> {
  protected load(): Promise<GetParticipatedRecordUnreadCountResponse> {
    return peltraClient().callGetParticipatedRecordUnreadCount();
  }
}

/** Opens the notifications about the campaigns that the user has joined. */
export function ParticipationMessagesEntry({ model }: { model: ParticipationMessagesViewModel }) {
  const { data } = model.viewState;
  // `data` is undefined until a load has succeeded, so the badge starts at 0. After loading,
  // `firstRecord` may still be undefined, and then the preview line goes away.
  const { unreadCount = 0, firstRecord } = data ?? {};

  async function open() {
    // The refresh below waits for this promise. If it rejects, the old count stays.
    await openRoute(myOrderMessagesRoute);
    // The notifications are marked as read now.
    await model.refreshQuietly();
  }

  // The preview drops empty parts before joining, so a record without a campaign shows its title
  // with no stray colon.
  return (
    <button type="button" className={styles.row} onClick={open}>
      <span className={styles.bell}>
        <Bell size={24} aria-hidden />
      </span>
      <span className={styles.text}>
        <span className={styles.line}>
          <span className={styles.name}>通知消息</span>
          <span className={styles.count}>
            <CountBadge count={unreadCount} overflow="numberPlus" />
          </span>
        </span>
        {/* Keeps its place while loading. */}
        {(firstRecord || !data) && (
          <span className={styles.line}>
            <span className={styles.content} data-unread={unreadCount > 0}>
              {firstRecord &&
                [firstRecord.title, firstRecord.campaignInfo?.campaignTitle]
                  .filter(Boolean)
                  .join('：')}
            </span>
          </span>
        )}
      </span>
    </button>
  );
}
