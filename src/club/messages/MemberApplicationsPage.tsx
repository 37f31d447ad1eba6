import { timestampDate } from '@bufbuild/protobuf/wkt';
import type { PageProps } from '#/navigation/routeDef';
import { openProfilePage } from '#/profile/routes';
import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';
import { Page } from '#/widgets/controls/Page';
import { DateDisplayFormat, formatDateWithPattern } from '#/widgets/format/dateTime';
import { AppImage } from '#/widgets/image/AppImage';
import type { RowProps } from '#/widgets/list/ItemList';
import { NoMoreBanner } from '#/widgets/list/NoMoreBanner';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { RefreshableListView } from '#/widgets/list/RefreshableListView';
import { Avatar } from '#/widgets/people/Avatar';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import type { ClubNameArgs } from '../routes';
import { AnswerButtons } from './AnswerButtons';
import { describeApplication } from './applicationTexts';
import { type Application, MemberApplicationsViewModel } from './MemberApplicationsViewModel';
import styles from './messages.module.css';

const gap = 12;

export default function MemberApplicationsPage({
  args: { clubID, clubName },
}: PageProps<ClubNameArgs>) {
  const model = usePageViewModel(() => new MemberApplicationsViewModel(clubID));
  return (
    <Page title={`加入申请·${clubName}`}>
      <RefreshableListView onRefresh={model.refresh}>
        <PagedItemList
          className={styles.applications}
          model={model}
          row={ApplicationCard}
          getKey={getApplicationId}
          gap={gap}
          loading={
            <Skeleton className={styles.applications} count={4} gap={gap}>
              <ApplicationSkeleton />
            </Skeleton>
          }
          empty={<EmptyStateView title="没有申请要处理" message="你真是勤劳的好榜样~" />}
          end={<NoMoreBanner />}
        />
      </RefreshableListView>
    </Page>
  );
}

const getApplicationId = ({ clubMemberId }: Application) => clubMemberId;

function ApplicationCard({ item, model }: RowProps<Application, MemberApplicationsViewModel>) {
  const { user, state, createdAt } = item;
  const { title, text } = describeApplication(item);
  return (
    <article className={styles.application}>
      <button
        type="button"
        className={styles.applicant}
        onClick={() => openProfilePage(user?.id ?? '', user)}
      >
        <Avatar url={user?.avatarUrl} size={36} />
        <span>{user?.nickname}</span>
      </button>
      <div className={styles.heading}>
        <h2>{title}</h2>
        {createdAt && (
          <time>{formatDateWithPattern(timestampDate(createdAt), DateDisplayFormat.medium)}</time>
        )}
      </div>
      <p className={styles.text}>{text}</p>
      {state === ClubMemberState.APPLYING && (
        <AnswerButtons onAgree={() => model.accept(item)} onRefuse={() => model.reject(item)} />
      )}
    </article>
  );
}

function ApplicationSkeleton() {
  return (
    <div className={styles.application}>
      <div className={styles.applicant}>
        <AppImage src={undefined} width={36} height={36} radius="circle" />
        <SkeletonText width={96} />
      </div>
      <div className={styles.heading}>
        <SkeletonText width={72} />
      </div>
      <SkeletonText width="80%" />
    </div>
  );
}
