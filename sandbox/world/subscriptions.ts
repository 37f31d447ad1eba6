import { days } from './time.ts';

export interface Plan {
  id: string;
  title: string;
  content: string;
  durationDays: number;
  /** In fen, as is what it cost before. */
  price: number;
  tagPrice: number;
}

/** What a club can buy, the best offer first. */
export const plans: readonly Plan[] = [
  {
    id: 'year',
    title: '年度会员',
    content: '一整年的活动都用得上',
    durationDays: 365,
    price: 29900,
    tagPrice: 59900,
  },
  {
    id: 'season',
    title: '季度会员',
    content: '陪你走完一个季节',
    durationDays: 90,
    price: 9900,
    tagPrice: 14900,
  },
  {
    id: 'month',
    title: '月度会员',
    content: '先试一个月',
    durationDays: 30,
    price: 3990,
    tagPrice: 4990,
  },
];

/** What a club may set when it publishes a campaign. */
export const postLimits = {
  basic: {
    canCreate: true,
    participantsLimit: 50,
    groupLimit: 2,
    setJoinMemberRangeLimit: false,
    setJoinDeadLine: false,
    setJoinStartTime: false,
    setRefundRule: false,
    setOverbook: false,
    setJoinLimit: false,
    setQuestionnaire: false,
  },
  professional: {
    canCreate: true,
    participantsLimit: 500,
    groupLimit: 20,
    setJoinMemberRangeLimit: true,
    setJoinDeadLine: true,
    setJoinStartTime: true,
    setRefundRule: true,
    setOverbook: true,
    setJoinLimit: true,
    setQuestionnaire: true,
  },
};

/** So long an order waits for its payment. */
export const planOrderLife = days(1);

export interface PlanOrder {
  /** Digits only, like those of tickets. */
  id: string;
  clubId: string;
  buyerId: string;
  planId: string;
  /** In fen. */
  price: number;
  createdAt: number;
  /** 0 until then. */
  paidAt: number;
}

export interface SubscriptionWorld {
  planOrders: PlanOrder[];
}
