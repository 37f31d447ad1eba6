/*
 * Draws one row in the list of reports, with its date and author above the text, the photos and
 * the foot. It keeps no state and takes only the route's id from the list's model, to open the
 * replies.
 */
import type { ListIntelligenceResponse_Item } from '#/proto/gen/route_pb';
import { readTime } from '#/widgets/format/dateTime';
import type { RowProps } from '#/widgets/list/ItemList';
import { Avatar } from '#/widgets/people/Avatar';
import { openReplyIntelligence } from '../routes';
import { PhotoRow } from '../shared/PhotoRow';
import { ReportFoot } from './ReportFoot';
import type { RouteDetailModel } from './RouteDetailModel';
import styles from './reports.module.css';

const shownPhotos = 3;

/** A report about the route. A tap opens its replies. */
export function ReportCard({
  item,
  model: { routeId },
}: RowProps<ListIntelligenceResponse_Item, RouteDetailModel>) {
  const { intelligence: report } = item;
  // An item may come without its report, and its row then stays empty.
  if (!report) return null;
  const { createTime, creator, content, media } = report;
  // The date is left out if there is no time. getMonth counts from 0, so May comes as 4 and is
  // shown as 5.
  const time = readTime(createTime);
  // A report without text gets a fixed label, since its button would otherwise be empty.
  return (
    <article className={styles.report}>
      <header className={styles.reporter}>
        {time && <time className={styles.date}>{`${time.getMonth() + 1}月${time.getDate()}`}</time>}
        <Avatar url={creator?.avatarUrl} size={20} />
        <span className={styles.nickname}>{creator?.nickname}</span>
        <span className={styles.deed}>提供了情报</span>
      </header>
      <div className={styles.found}>
        <button
          type="button"
          className={styles.content}
          onClick={() => openReplyIntelligence(routeId, item)}
        >
          {content || '查看情报'}
        </button>
        <PhotoRow photos={media} columns={shownPhotos} />
        <ReportFoot routeId={routeId} item={item} />
      </div>
    </article>
  );
}
