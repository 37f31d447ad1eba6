/*
 * Shows goods and coin plans of the shop, plus coin amounts. The samples become protobuf messages
 * when the module loads; tapping a goods tile opens the exchange sheet for that item, and tapping
 * a plan only moves the selection held in local state.
 */
import { create, type MessageInitShape } from '@bufbuild/protobuf';
import { useState } from 'react';
import {
  ListPeltraCoinExchangePlansResponse_PlanSchema as PlanSchema,
  ShelvesGoodsSchema,
  Status,
} from '#/proto/gen/shelves_pb';
import { openExchangeSheet } from '#/together/shop/mall/ExchangeSheet';
import { GoodsTile } from '#/together/shop/mall/GoodsTile';
import { PlanTile } from '#/together/shop/recharge/PlanTile';
import { CoinAmount } from '#/together/shop/shared/CoinAmount';

/**
 * Makes an absolute address on the page's own origin: "food/apple" becomes the origin followed by
 * /pictures/food/apple.svg.
 */
const addressOf = (path: string) => `${location.origin}/pictures/${path}.svg`;

/**
 * The name doubles as id, and the id is the key of the tile, so names must be unique. Since goods
 * is spread last, its fields win over the defaults above it. The strawberries add a pictureUrl but
 * keep the apple icon inside choice.
 */
const sell = (goods: MessageInitShape<typeof ShelvesGoodsSchema>, rarity: number) =>
  create(ShelvesGoodsSchema, {
    id: goods.name ?? '',
    status: Status.RELEASED,
    desc: '早上刚从果园摘的，个个擦得亮亮的。放得住，多囤几个也不怕，分给同路的幻兽也够，吃完了随时再来。',
    choice: { case: 'itemType', value: { iconUrl: addressOf('food/apple'), rarity } },
    ...goods,
  });

const goods = [
  sell({ name: '苹果', bundleCount: 1, bundlePrice: { value: '1' } }, 0),
  sell(
    { name: '名字特别特别长的一大篮子新鲜水果', bundleCount: 100, bundlePrice: { value: '99999' } },
    2,
  ),
  sell(
    {
      name: 'Strawberries',
      bundleCount: 5,
      bundlePrice: { value: '12.5' },
      pictureUrl: addressOf('food/strawberry'),
    },
    7,
  ),
];

/**
 * The index gives the id and, plus one, the icon: the first plan has id "0" and coins/1. Prices
 * are decimal strings, and the second plan's 16.20 is nine tenths of its list price of 18.00.
 */
const plans = [
  { peltraCoinCount: 60, salesPrice: { value: '6.00' } },
  {
    peltraCoinCount: 180,
    salesPrice: { value: '16.20' },
    listPrice: { value: '18.00' },
    discountDescription: '9折',
  },
  {
    peltraCoinCount: 128000,
    salesPrice: { value: '9999.90' },
    listPrice: { value: '12800.00' },
    discountDescription: '限时特惠',
  },
].map((plan, index) =>
  create(PlanSchema, { id: String(index), iconUrl: addressOf(`coins/${index + 1}`), ...plan }),
);

/**
 * With minmax(0, 1fr) a column may become narrower than its content, so a long name cannot push
 * the three columns out of equal width.
 */
const threeInARow = { display: 'grid', gridTemplateColumns: 'repeat(3, minmax(0, 1fr))', gap: 12 };

const shelf = (
  <div style={threeInARow}>
    {goods.map((one) => (
      <GoodsTile key={one.id} goods={one} onChoose={() => openExchangeSheet(one)} />
    ))}
  </div>
);

function Plans() {
  // The selection is compared by object identity. That works because plans is built once outside
  // the component; building it during render would leave no plan equal to the selected one.
  const [selected, setSelected] = useState(plans[0]);
  return (
    <div style={threeInARow}>
      {plans.map((plan) => (
        <PlanTile
          key={plan.id}
          plan={plan}
          isSelected={plan === selected}
          onSelect={() => setSelected(plan)}
        />
      ))}
    </div>
  );
}

export const examples = {
  'GoodsTile; a tap opens the ExchangeSheet': shelf,
  PlanTile: <Plans />,
  'CoinAmount, known and not yet known': (
    <>
      <CoinAmount coins={1250} />
      <CoinAmount coins={undefined} />
    </>
  ),
};
