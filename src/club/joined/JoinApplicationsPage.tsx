import { showCampaignsOfCity } from '#/feed/routes';
import {
  ClubMemberState,
  type ListClubsOfMemberResponse_Item,
} from '#/proto/gen/peltra/club_member_pb';
import { Page } from '#/widgets/controls/Page';
import { PillButton } from '#/widgets/controls/PillButton';
import { DateDisplayFormat, formatDateWithPattern, readTime } from '#/widgets/format/dateTime';
import type { RowProps } from '#/widgets/list/ItemList';
import { NoMoreBanner } from '#/widgets/list/NoMoreBanner';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { Avatar } from '#/widgets/people/Avatar';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { usePageViewModel, useRefreshAfterChange } from '#/widgets/viewModel/hooks';
import { openClubHomePage } from '../routes';
import { describeApplication } from './describeApplication';
import { JoinedClubsViewModel } from './JoinedClubsViewModel';
import styles from './joinedClubs.module.css';
import { clubIdOf, titleWithCount } from './listedClubs';

const cardGap = 12;

export default function JoinApplicationsPage() {
  const model = usePageViewModel(() => new JoinedClubsViewModel({ applicationRecord: true }));
  useRefreshAfterChange('club', model.refresh);
  return (
    <Page title={titleWithCount('我加入的俱乐部', model)}>
      <PagedItemList
        model={model}
        row={ApplicationCard}
        getKey={clubIdOf}
        gap={cardGap}
        className={styles.cards}
        loading={
          <Skeleton count={4} gap={cardGap} className={styles.cards}>
            <CardToCome />
          </Skeleton>
        }
        empty={
          <EmptyStateView
            title="还没有消息"
            message="和俱乐部一起玩能收获更多快乐喔～"
            buttonText="去看看活动"
            onAction={showCampaignsOfCity}
          />
        }
        end={<NoMoreBanner />}
      />
    </Page>
  );
}

function ApplicationCard({ item }: RowProps<ListClubsOfMemberResponse_Item>) {
  const { clubId, clubName, clubAvatar, state, createdAt } = item;
  const { outcome, message } = describeApplication(item);
  const time = readTime(createdAt);
  const openClub = () => openClubHomePage(clubId);
  return (
    <article className={styles.application}>
      <button type="button" className={styles.club} onClick={openClub}>
        <Avatar url={clubAvatar} size={36} />
        <span>{clubName}</span>
      </button>
      <div className={styles.outcome}>
        <h2>{outcome}</h2>
        {time && <time>{formatDateWithPattern(time, DateDisplayFormat.medium)}</time>}
      </div>
      {message && <p className={styles.message}>{message}</p>}
      {state === ClubMemberState.JOINED && (
        <PillButton className={styles.visit} size="small" tone="dark" onClick={openClub}>
          去看看
        </PillButton>
      )}
    </article>
  );
}

function CardToCome() {
  return (
    <div className={styles.application}>
      <div className={styles.club}>
        <Avatar url={undefined} size={36} />
        <SkeletonText width={140} />
      </div>
      <div className={styles.outcome}>
        <SkeletonText width={64} />
      </div>
    </div>
  );
}
