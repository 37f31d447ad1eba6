/*
 * Decides what the join button says and does, from the campaign, the sign-up stage of its groups,
 * their places and the person's sign-ups. The checks run from the whole campaign down to single
 * groups, and the first that applies wins, so their order is part of the behaviour. The result
 * depends only on the arguments, including the time.
 */
import { type Timestamp, timestampMs } from '@bufbuild/protobuf/wkt';
import { CampaignStatus } from '#/proto/gen/peltra/campaign_pb';
import type { ParticipantStatus } from '#/proto/gen/peltra/order_pb';
import type { PostDetailData } from '../postDetailData';
import { signUpStageAt, takesWaiting } from './groupRules';

/** The person's next action. With `none`, the label says why there is nothing to do. */
export type JoinButtonState =
  | { label: string; action: 'none' | 'buy' | 'overbook' | 'applyInsurance' }
  | { label: string; action: 'pay'; unpaid: ParticipantStatus };

/** `statuses` contains the groups that the user has signed up for. */
export function computeJoinButtonState(
  { campaign, groups }: Pick<PostDetailData, 'campaign' | 'groups'>,
  statuses: readonly ParticipantStatus[],
  now: Date,
): JoinButtonState {
  const { status, startJoinTime, endTime, finish } = campaign;
  const isCalledOff = status === CampaignStatus.ENDED || status === CampaignStatus.BLOCKED;
  const unpaid = statuses.find(({ isPaid }) => !isPaid);
  const stages = groups.map((group) => signUpStageAt(group, now));
  // Without groups, the campaign's own opening time decides. This must come before the `every`
  // checks, which are true for an empty list and would report that sign-up hasn't started.
  if (stages.length === 0) stages.push(toMs(startJoinTime) > now.getTime() ? 'toCome' : 'over');

  // Comes before the end and the cancellation, so a campaign whose groups are all still to come
  // says so even if its end time has passed.
  if (stages.every((stage) => stage === 'toCome')) return notStarted;
  if (toMs(endTime) < now.getTime()) return { label: '活动已结束', action: 'none' };
  if (isCalledOff) return { label: '活动已取消', action: 'none' };
  if (finish && status === CampaignStatus.ONGOING) return { label: '活动进行中', action: 'none' };
  // Comes before payment, so an unpaid order can't be paid from here once sign-up is over for all
  // groups.
  if (stages.every((stage) => stage === 'over')) return { label: '报名已截止', action: 'none' };
  // Insurance and payment depend on the person's sign-ups, so they are offered even if the open
  // groups are full or the rest haven't opened.
  if (statuses.some(canClaimInsurance)) return { label: '领取保障', action: 'applyInsurance' };
  if (unpaid) return { label: '去支付', action: 'pay', unpaid };

  // `stages` has the same order as `groups`, so the index matches. An empty `groups` never gets
  // here, because its single stage has already returned above.
  const open = groups.filter((_, index) => stages[index] === 'open');
  // Reached when some groups are over and the others are still to come, for example one closed
  // yesterday and one opening tomorrow.
  if (open.length === 0) return notStarted;
  if (open.some(({ remainCount }) => remainCount > 0)) return { label: '上车', action: 'buy' };
  if (open.some((group) => takesWaiting(group, now))) {
    return { label: '候补等位', action: 'overbook' };
  }
  // Being on the waiting list doesn't count as being on board. Without sign-ups the label is
  // '已满座'.
  const isOnBoard = statuses.some(({ isOverbook }) => !isOverbook);
  return { label: isOnBoard ? '已上车' : '已满座', action: 'none' };
}

const notStarted: JoinButtonState = { label: '报名未开始', action: 'none' };

function canClaimInsurance({ isInsuranceAvailable, insuranceInfo }: ParticipantStatus): boolean {
  return isInsuranceAvailable && !insuranceInfo;
}

/** Returns 0 for an unset time, so that it counts as past. */
function toMs(time: Timestamp | undefined): number {
  return time ? timestampMs(time) : 0;
}
