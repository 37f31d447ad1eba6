/*
 * Builds one campaign offer and derives from it the order states in which the payment bar and the
 * order page are shown. Data is fixed at import, while the user's choices live in React state, so
 * the controls respond to input. Body and Bar join the two by spreading the result of useChoices
 * into the real components. Actions such as paying end in a toast.
 */
import { create } from '@bufbuild/protobuf';
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { useState } from 'react';
import { ConfirmBar } from '#/payment/order/ConfirmBar';
import type { OrderChoices } from '#/payment/order/orderRules';
import { PlaceOrderBody } from '#/payment/order/PlaceOrderBody';
import type { OrderCampaignSummary, PlaceOrderData } from '#/payment/order/placeOrderData';
import { OrderStatus } from '#/payment/shared/orderStatus';
import { CampaignStatus, RefundPolicySchema } from '#/proto/gen/peltra/campaign_pb';
import { IdentityInfoSchema, IdentityType } from '#/proto/gen/peltra/identity_pb';
import { QuestionnaireSchema } from '#/proto/gen/questionnaire_pb';
import { showTextToast } from '#/widgets/toast/toasts';
import { pictures } from './samples';

/**
 * Counts from the moment the module loads, at 3,600,000 ms to the hour. Relative times keep the
 * offer open on whatever day the gallery is viewed: joining began 24 hours ago and closes in 48.
 */
const inHours = (hours: number) => timestampFromDate(new Date(Date.now() + hours * 3_600_000));

/**
 * The times must keep their order: quitting ends after 24 hours, joining after 48, and the event
 * runs from hour 72 to hour 96.
 */
const summary: OrderCampaignSummary = {
  postId: 'post',
  campaignId: 'group',
  kind: 1,
  coverUrl: pictures.wide,
  title: '千岛湖两日骑行，名字长得一行写不下',
  groupName: '亲子大帐（两大一小），名字也长得一行写不下',
  placeName: '千岛湖骑行驿站二号停车场旁边的咖啡馆门口',
  organiserName: '环湖骑行社',
  price: 69_950,
  ticketCountLimit: 0,
  allowOverbook: true,
  status: CampaignStatus.ONGOING,
  startJoinTime: inHours(-24),
  joinDeadline: inHours(48),
  startTime: inHours(72),
  endTime: inHours(96),
  quitDeadline: inHours(24),
  refundPolicy: create(RefundPolicySchema, { items: [{ hoursBefore: 48, refundPercent: 30 }] }),
  hasInsurance: true,
  requireInsurance: true,
  questionnaireId: 'questions',
  requireQuestionnaire: true,
  requireConsent: true,
};

const offer: PlaceOrderData = {
  summary,
  remainCount: 12,
  remainOverbookCount: 5,
  isWaiting: false,
  knownOrderIds: [],
};

/**
 * The total is two tickets at the summary's price, 2 × 69,950 = 139,900, so a new price or ticket
 * count needs a new total here.
 */
const orderOf = (status: number): PlaceOrderData => ({
  ...offer,
  order: { id: '7', status, ticketCount: 2, totalPrice: 139_900, participantId: 'me' },
});

const identity = (id: string, name: string, cardNo: string, cardType: IdentityType) =>
  create(IdentityInfoSchema, { id, name, cardNo, cardType });

/**
 * Two identities go with the two tickets; change both together to keep the example complete.
 */
const done: Partial<OrderChoices> = {
  ticketCount: 2,
  identities: [
    identity('1', '林小满', '3301********0021', IdentityType.ID_CARD),
    identity('2', 'Maximiliane Oberhuber-Steinkellner', 'C01X****7', IdentityType.PASSPORT),
  ],
  questionnaire: create(QuestionnaireSchema, { id: 'questions' }),
};

/**
 * The initial values are spread last, so they win over the defaults, and they count only on the
 * first render because useState ignores them afterwards.
 */
function useChoices(initial: Partial<OrderChoices> = {}) {
  const [choices, setChoices] = useState<OrderChoices>({
    ticketCount: 1,
    payMethod: 'wechat',
    hasConsented: false,
    identities: [],
    ...initial,
  });
  // Changes are merged over the choices of the current render, so fields that aren't named keep
  // their values.
  const onChoose = (changes: Partial<OrderChoices>) => setChoices({ ...choices, ...changes });
  return { choices, onChoose };
}

const press = () => showTextToast('按下了');

function Body({ data, initial }: { data: PlaceOrderData; initial?: Partial<OrderChoices> }) {
  return <PlaceOrderBody data={data} onOpenWallet={press} {...useChoices(initial)} />;
}
const actions = { pay: press, finish: press, startOver: press };

function Bar({ data }: { data: PlaceOrderData }) {
  return <ConfirmBar data={data} actions={actions} {...useChoices()} />;
}

/**
 * The second bar differs from the first only in remainCount. The last passes 500 directly, which
 * orderOf accepts because status is typed as a plain number.
 */
export const examples = {
  'ConfirmBar: to pay, full, paid, closed, and while the backend is at work': (
    <>
      <Bar data={offer} />
      <Bar data={{ ...offer, remainCount: 0 }} />
      <Bar data={orderOf(OrderStatus.pay)} />
      <Bar data={orderOf(OrderStatus.cancel)} />
      <Bar data={orderOf(500)} />
    </>
  ),
  'PlaceOrderBody: everything chosen': <Body data={offer} initial={done} />,
  'PlaceOrderBody: to be paid': <Body data={orderOf(OrderStatus.create)} />,
  'PlaceOrderBody: on the waiting list': <Body data={{ ...offer, isWaiting: true }} />,
};
