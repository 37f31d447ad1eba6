/*
 * Shows the join button and the refund policy widgets with campaigns made from protobuf messages.
 * createGroup makes the groups, createDetail wraps a list of them for each button, and the join
 * statuses and actions are shared. Times are set relative to now, so the campaigns still lie ahead
 * whenever the gallery is opened.
 */
import { create } from '@bufbuild/protobuf';
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { newFailedViewState, newLoadingViewState, newSuccessViewState } from '#/data/viewState';
import { JoinButton } from '#/post/detail/joining/JoinButton';
import type { PostDetailData } from '#/post/detail/postDetailData';
import type { CampaignGroup } from '#/post/shared/campaignQueries';
import { RefundPolicyLabel } from '#/post/shared/refund/RefundPolicyLabel';
import { RefundPolicyRulesCard } from '#/post/shared/refund/RefundPolicyRulesCard';
import { RefundPolicySummaryTag } from '#/post/shared/refund/RefundPolicySummaryTag';
import {
  CampaignJoinLimit,
  CampaignSchema,
  CampaignStatus,
  PostSchema,
  RefundPolicySchema,
} from '#/proto/gen/peltra/campaign_pb';
import { ListCampaignDetailsResponse_DetailSchema } from '#/proto/gen/peltra/campaign_reading_pb';
import {
  CouldJoinCampaignsResponseSchema,
  ListParticipantStatusResponseSchema,
} from '#/proto/gen/peltra/order_pb';
import styles from './gallery.module.css';

/**
 * An hour has 3,600,000 ms, so inHours(48) is the moment two days after the call. The result is
 * fixed then and does not move on while the page stays open.
 */
const inHours = (hours: number) => timestampFromDate(new Date(Date.now() + hours * 3_600_000));

/**
 * Makes a group with its campaign. The name also serves as the campaign's id, so groups in one
 * list need different names. `fields` goes into the campaign, not into the group's counts.
 */
function createGroup(
  groupName: string,
  price: string,
  remainCount: number,
  fields: { allowOverbook?: boolean; joinLimit?: CampaignJoinLimit } = {},
): CampaignGroup {
  const campaignInfo = create(CampaignSchema, {
    id: groupName,
    price: { value: price },
    joinDeadline: inHours(48),
    ...fields,
  });
  // The overbook count is 5 for every group, even where overbooking is not allowed; what differs
  // between groups is `allowOverbook`, given through `fields`.
  const places = { groupName, remainCount, remainOverbookCount: 5 };
  const detail = create(ListCampaignDetailsResponse_DetailSchema, places);
  // Adds the campaign to the message itself and returns that same object, which then has the type
  // of both.
  return Object.assign(detail, { campaignInfo });
}

const oneGroup = [createGroup('', '128', 9)];
const soldOutGroups = [createGroup('', '1280.5', 0, { allowOverbook: true })];
/**
 * The four cases are: places left, two places with a join limit and a very long name, none left
 * but overbooking allowed, and none left without overbooking.
 */
const manyGroups = [
  createGroup('自带帐篷', '128', 15),
  createGroup('拎包入住，名字长得一行写不下的那个分组', '1398.5', 2, {
    joinLimit: CampaignJoinLimit.CLUB_MEMBER_GROUPS,
  }),
  createGroup('亲子大帐', '699.5', 0, { allowOverbook: true }),
  createGroup('协作', '158', 0),
];

/**
 * The campaign lasts a day, from 72 to 96 hours ahead. That is after the join deadline of the
 * groups at 48 hours, so joining is still open.
 */
function createDetail(groups: CampaignGroup[]): PostDetailData {
  return {
    campaign: create(CampaignSchema, {
      title: '青山湖星空露营',
      status: CampaignStatus.ONGOING,
      startTime: inHours(72),
      endTime: inHours(96),
    }),
    post: create(PostSchema, { id: 'post' }),
    groups,
  };
}

/**
 * Both messages are created without values, so their fields have the defaults: a successful answer
 * that reports nothing.
 */
const joinStatuses = newSuccessViewState({
  statuses: create(ListParticipantStatusResponseSchema),
  couldJoin: create(CouldJoinCampaignsResponseSchema),
});
/**
 * Resolves after one second, so that a caller who awaits it has a visible wait.
 */
const soon = () => new Promise((resolve) => setTimeout(resolve, 1000));
/**
 * Spread into every JoinButton. For the organiser, `onManage` must come after the spread, because
 * the later prop wins; before it, the undefined here would replace it.
 */
const actions = { onReload: soon, onManage: undefined };

/**
 * The examples start in 24 hours, so the moment 48 hours before the start already lies 24 hours
 * back.
 */
const policy = create(RefundPolicySchema, { items: [{ hoursBefore: 48, refundPercent: 80 }] });

/**
 * The detail with an empty list gives a campaign without groups. The last rules card gets no
 * policy and no price, but a deadline 12 hours before the start.
 */
export const examples = {
  'JoinButton: for a member': (
    <>
      <div className={styles.row}>
        <JoinButton detail={createDetail(oneGroup)} joinStatuses={joinStatuses} {...actions} />
      </div>
      <div className={styles.row}>
        <JoinButton detail={createDetail(manyGroups)} joinStatuses={joinStatuses} {...actions} />
      </div>
      <div className={styles.row}>
        <JoinButton detail={createDetail([])} joinStatuses={joinStatuses} {...actions} />
      </div>
    </>
  ),
  'JoinButton: for the organiser': (
    <>
      <div className={styles.row}>
        <JoinButton
          detail={createDetail(oneGroup)}
          joinStatuses={joinStatuses}
          {...actions}
          onManage={soon}
        />
      </div>
      <div className={styles.row}>
        <JoinButton
          detail={createDetail(soldOutGroups)}
          joinStatuses={joinStatuses}
          {...actions}
          onManage={soon}
        />
      </div>
    </>
  ),
  'JoinButton: on its way, and failed': (
    <>
      <div className={styles.row}>
        <JoinButton
          detail={createDetail(oneGroup)}
          joinStatuses={newLoadingViewState()}
          {...actions}
        />
      </div>
      <div className={styles.row}>
        <JoinButton
          detail={createDetail(oneGroup)}
          joinStatuses={newFailedViewState()}
          {...actions}
        />
      </div>
    </>
  ),
  RefundPolicySummaryTag: (
    <div className={styles.row}>
      <RefundPolicySummaryTag policy={policy} startTime={inHours(24)} />
      <RefundPolicyLabel />
    </div>
  ),
  'RefundPolicyRulesCard: with amounts, without a policy': (
    <>
      <RefundPolicyRulesCard policy={policy} startTime={inHours(24)} price={9950} />
      <RefundPolicyRulesCard startTime={inHours(24)} deadline={inHours(12)} />
    </>
  ),
};
