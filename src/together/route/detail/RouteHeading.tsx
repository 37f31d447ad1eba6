/*
 * Renders the route's title above a line with the creator's avatar and nickname and the creation
 * date, leaving out what the record lacks.
 */
import { PageTitle } from '#/navigation/PageTitle';
import { readTime } from '#/widgets/format/dateTime';
import { Avatar } from '#/widgets/people/Avatar';
import type { RouteRecord } from './RouteDetailModel';
import styles from './routeBody.module.css';

/** The name and the creator of the route. Stays visible while the rest scrolls. */
export function RouteHeading({ record: { route, creator } }: { record: RouteRecord }) {
  const time = readTime(route.createTime);
  // getMonth counts from 0, so 5 March becomes "3.5创建". Without a time this is falsy, and the
  // filter below drops it.
  const date = time && `${time.getMonth() + 1}.${time.getDate()}创建`;
  return (
    <header className={styles.heading}>
      <PageTitle className={styles.title}>{route.title}</PageTitle>
      <p className={styles.creator}>
        {creator && <Avatar url={creator.avatarUrl} size={16} />}
        <span>{[creator?.nickname, date].filter(Boolean).join(' ')}</span>
      </p>
    </header>
  );
}
