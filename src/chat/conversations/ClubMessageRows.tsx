/*
 * Renders the club summaries held by the shared user service, each as a button that opens the
 * messages of its club. The component only observes that state: it neither starts a load nor shows
 * progress or a failure, so the page around it has to do both.
 */
import { timestampDate } from '@bufbuild/protobuf/wkt';
import { openClubMessages } from '#/club/routes';
import { ClubBadge } from '#/club/shared/ClubBadge';
import type { ListClubMessageSummaryResponse_Item } from '#/proto/gen/peltra/club_pb';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { formatConversationTime } from '#/widgets/format/dateTime';
import { Avatar } from '#/widgets/people/Avatar';
import { CountBadge } from '#/widgets/text/CountBadge';
import { useValue } from '#/widgets/viewModel/hooks';
import styles from './messageTab.module.css';

/** One row for each club that the user works for, with its unread messages. */
export function ClubMessageRows() {
  // Looks at the data and not at the state, so rows are drawn whenever data is present. Without
  // data, or with an empty list, nothing is rendered, not even the list element.
  const { data } = useValue(getService(UserStateService).clubMessages);
  if (!data?.items.length) return null;
  return (
    <ul className={styles.list}>
      {data.items.map((item) => (
        <ClubMessageSummaryRow key={item.club?.clubId} item={item} />
      ))}
    </ul>
  );
}

function ClubMessageSummaryRow({ item }: { item: ListClubMessageSummaryResponse_Item }) {
  const { club, messageCount, content, messageTime } = item;
  // A summary without a club still gets a row, with empty texts and an empty id.
  const { clubId = '', nickname = '', avatarUrl = '' } = club ?? {};

  const open = () => openClubMessages({ clubID: clubId, clubName: nickname, clubLogo: avatarUrl });

  // The time is formatted against the moment of rendering, so it moves on only when the row
  // renders again.
  return (
    <li>
      <button type="button" className={styles.row} onClick={open}>
        <Avatar url={avatarUrl} size={48} />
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
