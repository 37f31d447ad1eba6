/** When people get their money back. */
export interface RefundTerms {
  /** So long before the start everybody may leave without asking. */
  readonly leadMs: number;
  /** What is refunded without the organiser's consent; empty when they decide on later requests. */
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
  /** Of the price, for those who leave later. */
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

/** The organiser's own rule: everything back until so many hours before the start. */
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
