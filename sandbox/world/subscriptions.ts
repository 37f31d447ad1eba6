import { days } from './time.ts';

export interface Plan {
  id: string;
  title: string;
  content: string;
  durationDays: number;
  /** In fen, as is the old price. */
  price: number;
  tagPrice: number;
}

/** Best offer first. */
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

/** The settings that a club may use in its campaigns, by edition. */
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

/** The time to pay for an order. */
export const planOrderLife = days(1);

export interface PlanOrder {
  /** Only digits, as in orders of tickets. */
  id: string;
  clubId: string;
  buyerId: string;
  planId: string;
  /** In fen. */
  price: number;
  createdAt: number;
  /** 0 before the payment. */
  paidAt: number;
}

export interface SubscriptionWorld {
  planOrders: PlanOrder[];
}
