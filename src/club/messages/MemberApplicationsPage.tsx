/*
 * Lists the applications to join a club and lets the staff answer the open ones in place. The list
 * hands its MemberApplicationsViewModel to the rows, so a button press goes straight to accept or
 * reject. The model then replaces the item with an answered copy, and the row is drawn again
 * without its buttons.
 */
import type { PageProps } from '#/navigation/routeDef';
import { openProfilePage } from '#/profile/routes';
import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';
import { Page } from '#/widgets/controls/Page';
import type { RowProps } from '#/widgets/list/ItemList';
import { NoMoreBanner } from '#/widgets/list/NoMoreBanner';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { RefreshableListView } from '#/widgets/list/RefreshableListView';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import type { ClubNameArgs } from '../routes';
import {
  ApplicationCard,
  ApplicationsSkeleton,
  applicationGap,
} from '../shared/applications/ApplicationCard';
import { describeForClub } from '../shared/applications/describeApplication';
import { AnswerButtons } from './AnswerButtons';
import { type Application, MemberApplicationsViewModel } from './MemberApplicationsViewModel';
import styles from './messages.module.css';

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
          row={ApplicationRow}
          getKey={getApplicationId}
          gap={applicationGap}
          loading={<ApplicationsSkeleton className={styles.applications} />}
          empty={<EmptyStateView title="没有申请要处理" message="你真是勤劳的好榜样~" />}
          end={<NoMoreBanner />}
        />
      </RefreshableListView>
    </Page>
  );
}

/**
 * The view model finds the answered item by the same id, and the answered copy keeps it, so a row
 * keeps its key when its state changes.
 */
const getApplicationId = ({ clubMemberId }: Application) => clubMemberId;

/**
 * The buttons depend on the state alone: an item in APPLYING has them, one that became JOINED or
 * REJECTED does not.
 */
function ApplicationRow({ item, model }: RowProps<Application, MemberApplicationsViewModel>) {
  // The user may be missing: name and picture are then undefined, and a tap opens nothing.
  const { user } = item;
  return (
    <ApplicationCard
      application={item}
      name={user?.nickname}
      avatarUrl={user?.avatarUrl}
      onOpen={() => user && openProfilePage(user.id, user)}
      message={describeForClub(item)}
    >
      {item.state === ClubMemberState.APPLYING && (
        <AnswerButtons
          about={user?.nickname}
          onAgree={() => model.accept(item)}
          onRefuse={() => model.reject(item)}
        />
      )}
    </ApplicationCard>
  );
}
