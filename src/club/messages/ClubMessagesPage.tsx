/*
 * Shows a club's refund requests, each with buttons to agree or refuse, below two rows that lead
 * to order messages and membership applications. Two view models work side by side: one holds the
 * requests, the other the numbers for the badges. The requests' model is given `recount`, which
 * connects the two, and the page also recounts on every appearance and every manual refresh.
 */
import { Bell, type LucideIcon, UserPlus } from 'lucide-react';
import { PageTitle } from '#/navigation/PageTitle';
import { useEveryAppearance } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import { ParticipatedRecordItem } from '#/post/shared/records/ParticipatedRecordItem';
import { ParticipatedRecordList } from '#/post/shared/records/ParticipatedRecordList';
import type { ParticipatedRecord } from '#/proto/gen/peltra/participant_pb';
import { Page } from '#/widgets/controls/Page';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import type { RowProps } from '#/widgets/list/ItemList';
import { RefreshableListView } from '#/widgets/list/RefreshableListView';
import { Avatar } from '#/widgets/people/Avatar';
import { FormRow } from '#/widgets/row/FormRow';
import { FormSection } from '#/widgets/row/FormSection';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { CountBadge } from '#/widgets/text/CountBadge';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { type ClubArgs, openClubOrderMessages, openMemberApplications } from '../routes';
import { ClubBadge } from '../shared/ClubBadge';
import { AnswerButtons } from './AnswerButtons';
import { ClubMessageCounts } from './ClubMessageCounts';
import styles from './messages.module.css';
import { RefundRequestsViewModel } from './RefundRequestsViewModel';

/** The messages of one club, which needn't be the current one. */
export default function ClubMessagesPage({
  args: { clubID, clubName, clubLogo },
}: PageProps<ClubArgs>) {
  const counts = usePageViewModel(() => new ClubMessageCounts(clubID));
  // Must come after `counts`, whose `recount` it receives. The requests' model can thus update the
  // badges without knowing the other model.
  const requests = usePageViewModel(() => new RefundRequestsViewModel(clubID, counts.recount));
  // This is what loads the counts at first, because their model loads nothing when it starts. It
  // also updates the badges when the user returns from one of the two lists.
  useEveryAppearance(counts.recount);
  // Before the first successful load there is no data, and both counts are 0.
  const { unreadOrders = 0, openApplications = 0 } = counts.viewState.data ?? {};
  // The two message lists need only the id and the name of the club, so the logo isn't passed on.
  const names = { clubID, clubName };
  const title = (
    <div className={styles.club}>
      <Avatar url={clubLogo} size={24} />
      <PageTitle>{clubName}</PageTitle>
      <ClubBadge />
    </div>
  );
  // A manual refresh ends only when both models have finished. The two rows depend on the requests
  // alone: if those failed to load, the rows are hidden, whereas missing counts merely show as 0.
  return (
    <Page bar={<PageAppBar title={title} className={styles.bar} />}>
      <RefreshableListView onRefresh={() => Promise.all([requests.refresh(), counts.recount()])}>
        {requests.viewState.state !== 'failed' && (
          <FormSection className={styles.doors} hasLines>
            <FormRow
              title={<DoorTitle icon={Bell} text="订单通知" />}
              value={<CountBadge count={unreadOrders} overflow="dots" />}
              onClick={() => openClubOrderMessages(names)}
            />
            <FormRow
              title={<DoorTitle icon={UserPlus} text="俱乐部成员加入申请" />}
              value={<CountBadge count={openApplications} overflow="dots" />}
              onClick={() => openMemberApplications(names)}
            />
          </FormSection>
        )}
        <ParticipatedRecordList
          model={requests}
          row={RefundRequestRow}
          empty={<EmptyStateView title="没有退款申请消息" message="处理消息的速度超快哦~" />}
        />
      </RefreshableListView>
    </Page>
  );
}

/**
 * The property is renamed to `Icon` because JSX takes a lowercase tag for an HTML element, not for
 * a component. The icon is hidden from screen readers since the text beside it says the same.
 */
function DoorTitle({ icon: Icon, text }: { icon: LucideIcon; text: string }) {
  return (
    <>
      <Icon size={24} aria-hidden />
      {text}
    </>
  );
}

/**
 * The title goes to both buttons as `about`, since the same pair of labels is repeated on every
 * row. The row keeps no state: both answers go to the model with the whole record.
 */
function RefundRequestRow({ item, model }: RowProps<ParticipatedRecord, RefundRequestsViewModel>) {
  return (
    <ParticipatedRecordItem record={item}>
      <AnswerButtons
        about={item.title}
        onAgree={() => model.agree(item)}
        onRefuse={() => model.refuse(item)}
      />
    </ParticipatedRecordItem>
  );
}
