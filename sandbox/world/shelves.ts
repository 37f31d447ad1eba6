/*
 * Lists what coins can buy and what coins cost. Goods are priced in hundredths of a coin and coin
 * plans in fen, so the two kinds of `price` must not be mixed. Both lists are constants; only the
 * orders of coins belong to the changing world, and they refer to a plan by its id.
 */
import { Status } from '#/proto/gen/shelves_pb';
import { findFood, type PetItem, rope } from './petItems.ts';

/** Goods are sold in bundles, for coins. */
export interface Goods {
  id: string;
  name: string;
  description: string;
  item: PetItem;
  /**
   * The number of items in a bundle. Five apples for 1000 are 10 coins a basket, or 2 coins each.
   */
  bundleCount: number;
  /** The price of a bundle, in hundredths of a coin. */
  price: number;
  status: Status;
}

const { PREPARING, RELEASED, OFF_SHELF } = Status;

/**
 * Goods in all three states are listed, so code that sells them has to look at `status`. Several
 * entries may share an item: the watermelon is sold in threes and, in preparation, in tens.
 */
export const goods: readonly Goods[] = [
  {
    id: 'apples',
    name: '一篮苹果',
    description: '早上刚从果园摘的，个个擦得亮亮的。放得住，多囤几个也不怕。',
    item: findFood('apple'),
    bundleCount: 5,
    price: 1000,
    status: RELEASED,
  },
  {
    id: 'oranges',
    name: '一兜橘子',
    description: '用网兜装好，挂在背包上就能走。路上剥一个，半座山都闻得到。',
    item: findFood('orange'),
    bundleCount: 5,
    price: 1000,
    status: RELEASED,
  },
  {
    id: 'bananas',
    name: '一把香蕉',
    description: '刚好五根，不多不少。放软了也别扔，幻兽说那时候最甜。',
    item: findFood('banana'),
    bundleCount: 5,
    price: 1000,
    status: RELEASED,
  },
  {
    id: 'strawberries',
    name: '一盒草莓',
    description: '一颗顶两颗苹果。娇气，拿的时候轻一点。',
    item: findFood('strawberry'),
    bundleCount: 5,
    price: 1800,
    status: RELEASED,
  },
  {
    id: 'watermelons',
    name: '三个西瓜',
    description: '没精打采的幻兽吃上一个，马上就能跟你出门。搬运已经包在价钱里了。',
    item: findFood('watermelon'),
    bundleCount: 3,
    price: 1600,
    status: RELEASED,
  },
  {
    id: 'ropes',
    name: '捆仙绳',
    description: '遇见喜欢的幻兽，轻轻一抛，它就知道你想跟它做朋友。棉线编的，不勒。',
    item: rope,
    bundleCount: 2,
    price: 3000,
    status: RELEASED,
  },
  {
    id: 'picnic',
    name: '野餐大果篮',
    description: '还在挑西瓜，挑好了就上架。',
    item: findFood('watermelon'),
    bundleCount: 10,
    price: 4800,
    status: PREPARING,
  },
  {
    id: 'spring-strawberries',
    name: '春天的头茬草莓',
    description: '今年的头茬已经吃完了，明年春天见。',
    item: findFood('strawberry'),
    bundleCount: 5,
    price: 1200,
    status: OFF_SHELF,
  },
];

export interface CoinPlan {
  id: string;
  coins: number;
  /** In fen, as is the price without the discount. */
  price: number;
  listPrice: number;
  /** Empty without a discount. */
  discount: string;
}

/**
 * The list price is 10 fen a coin throughout. The discount names the share that is still paid: 85折
 * of 3000 is 2550. Nothing computes these figures from each other, so change `price`, `listPrice`
 * and `discount` together.
 */
export const coinPlans: readonly CoinPlan[] = [
  { id: 'coins-60', coins: 60, price: 600, listPrice: 600, discount: '' },
  { id: 'coins-180', coins: 180, price: 1620, listPrice: 1800, discount: '9折' },
  { id: 'coins-300', coins: 300, price: 2550, listPrice: 3000, discount: '85折' },
  { id: 'coins-680', coins: 680, price: 5440, listPrice: 6800, discount: '8折' },
  { id: 'coins-1280', coins: 1280, price: 9600, listPrice: 12800, discount: '75折' },
  { id: 'coins-3280', coins: 3280, price: 22960, listPrice: 32800, discount: '7折' },
];

export interface CoinOrder {
  /** Only digits, as in orders of tickets. */
  id: string;
  buyerId: string;
  /**
   * The `id` of a `CoinPlan`.
   */
  planId: string;
  /** In fen. */
  price: number;
  createdAt: number;
  /** 0 before the payment. */
  paidAt: number;
}

export interface ShelvesWorld {
  coinOrders: CoinOrder[];
}
