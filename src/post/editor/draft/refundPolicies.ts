import { areValuesEqual } from '#/data/valueEquality';
import type { Campaign } from '#/proto/gen/peltra/campaign_pb';
import { readTime } from '#/widgets/format/dateTime';

const hourMs = 3_600_000;

/** The deadlines for refunds, and their percentages. */
export interface RefundTerms {
  /** Until this long before the start, people get a full refund without asking. `Infinity` if they must always ask. */
  readonly leadMs: number;
  /** Automatic partial refunds after that. Empty if the organiser decides on later requests. */
  readonly tiers: readonly RefundTier[];
}

export interface RefundTier {
  readonly hoursBefore: number;
  readonly refundPercent: number;
}

export type StandardRefundPolicy =
  | 'anyTime'
  | 'halfDayBeforeStart'
  | 'oneDayBeforeStart'
  | 'twoDaysBeforeStart'
  | 'threeDaysBeforeStart';

interface StandardRefundTexts {
  label: string;
  /** Several lines. */
  description: string;
  hours: number;
  /** Percentage of the price for people who leave later. */
  lateRefundPercent: number;
}

const standard = (hours: number, lateRefundPercent: number): StandardRefundTexts => ({
  label: `${hours}小时退`,
  description: [
    `活动开始${hours}小时前申请，退款100%`,
    `活动开始前${hours}小时～开始前申请，退款${lateRefundPercent}%`,
    '活动开始后，不支持退款，特殊原因协商。',
  ].join('\n'),
  hours,
  lateRefundPercent,
});

/** In the order in which they are offered. */
export const standardRefundPolicies: Record<StandardRefundPolicy, StandardRefundTexts> = {
  anyTime: {
    label: '随时退',
    description: '活动开始前随时申请，退款100%\n活动开始后，不支持退款，特殊原因协商。',
    hours: 0,
    lateRefundPercent: 100,
  },
  halfDayBeforeStart: standard(12, 50),
  oneDayBeforeStart: standard(24, 50),
  twoDaysBeforeStart: standard(48, 30),
  threeDaysBeforeStart: standard(72, 30),
};

/** A custom rule: full refund until `hours` before the start. */
export interface RefundPolicyPreset {
  readonly hours: number;
  readonly text: string;
}

export const refundPolicyPresets: readonly RefundPolicyPreset[] = [
  { hours: 3, text: '活动开始前3小时申请，退款100%' },
  { hours: 12, text: '活动开始前12小时申请，退款100%' },
  { hours: 24, text: '活动开始前24小时申请，退款100%' },
  { hours: 48, text: '活动开始前48小时申请，退款100%' },
  { hours: 72, text: '活动开始前3天申请，退款100%' },
  { hours: 168, text: '活动开始前7天申请，退款100%' },
];

/** The refund rule of the quick template. */
export const quickRefundTerms = termsOfPreset({ hours: 24 });

export function termsOfPreset({ hours }: Pick<RefundPolicyPreset, 'hours'>): RefundTerms {
  return { leadMs: hours * hourMs, tiers: [] };
}

export function termsOfStandardPolicy(policy: StandardRefundPolicy): RefundTerms {
  const { hours, lateRefundPercent } = standardRefundPolicies[policy];
  const tiers = hours > 0 ? [{ hoursBefore: hours, refundPercent: lateRefundPercent }] : [];
  return { leadMs: hours * hourMs, tiers };
}

export function readRefundTerms({ startTime, quitDeadline, refundPolicy }: Campaign): RefundTerms {
  const start = readTime(startTime);
  if (!start) return quickRefundTerms;
  const deadline = readTime(quitDeadline)?.getTime() ?? -Infinity;
  return {
    leadMs: start.getTime() - deadline,
    tiers: (refundPolicy?.items ?? []).map(({ hoursBefore, refundPercent }) => ({
      hoursBefore,
      refundPercent,
    })),
  };
}

export type RefundChoice =
  { standardRefundPolicy: StandardRefundPolicy } | { refundPreset: RefundPolicyPreset };

/** The editor's choice with exactly these terms. Undefined if the editor doesn't offer them. */
export function findRefundChoice(terms: RefundTerms): RefundChoice | undefined {
  const policies = Object.keys(standardRefundPolicies) as StandardRefundPolicy[];
  const standardRefundPolicy = policies.find((policy) =>
    areValuesEqual(termsOfStandardPolicy(policy), terms),
  );
  if (standardRefundPolicy) return { standardRefundPolicy };
  const refundPreset = refundPolicyPresets.find((preset) =>
    areValuesEqual(termsOfPreset(preset), terms),
  );
  return refundPreset && { refundPreset };
}

export function describeRefundTerms(terms: RefundTerms): string {
  const choice = findRefundChoice(terms);
  if (choice && 'refundPreset' in choice) return choice.refundPreset.text;
  if (choice) return standardRefundPolicies[choice.standardRefundPolicy].label;
  const { leadMs, tiers } = terms;
  if (leadMs === Infinity) return tiers.length > 0 ? '按比例退款' : '特殊原因协商';
  const text = `活动开始前${describeLead(leadMs / hourMs)}申请，退款100%`;
  return tiers.length > 0 ? `${text}，之后按比例退款` : text;
}

/** In days from 72 hours on, as in the presets. */
const describeLead = (hours: number) =>
  hours >= 72 && hours % 24 === 0 ? `${hours / 24}天` : `${Number(hours.toFixed(1))}小时`;
