/*
 * Lays out the order page above its footer, from the campaign to the disclaimer. It keeps no
 * state: what it shows is derived from `data` and `choices` at each render, and inputs report
 * changes through `onChoose`. The main switch is whether there is an order. Before it, the person
 * can set the count, the insured people and the answers, as long as the button offers `pay`. With
 * an order, these inputs are locked or gone, and a note on its status can appear.
 */
import { ChevronRight, Clock, HandCoins, MapPin, TriangleAlert } from 'lucide-react';
import type { ReactNode } from 'react';
import { usePresentTime } from '#/navigation/pageHooks';
import { formatCampaignTimeRange } from '#/post/shared/campaignTimes';
import { waitingNotice } from '#/post/shared/confirmWaiting';
import { RefundPolicyLabel } from '#/post/shared/refund/RefundPolicyLabel';
import { RefundPolicyRulesCard } from '#/post/shared/refund/RefundPolicyRulesCard';
import { Stepper } from '#/widgets/controls/Stepper';
import { AppImage } from '#/widgets/image/AppImage';
import { FormRow } from '#/widgets/row/FormRow';
import { PriceRow } from '#/widgets/row/PriceRow';
import { OrderStatus } from '../shared/orderStatus';
import { PayMethods } from '../shared/PayMethods';
import { InsuranceSection } from './InsuranceSection';
import {
  computeAmount,
  countRemaining,
  countTickets,
  describeConfirmButton,
  findMaxTicketCount,
  type OrderChoices,
} from './orderRules';
import { disclaimer, orderNotes, waitingListRules } from './orderTexts';
import styles from './placeOrder.module.css';
import type { OrderCampaignSummary, PlaceOrderData } from './placeOrderData';
import { QuestionnaireSection } from './QuestionnaireSection';
import { describePayout, selectRefundRules } from './refundTerms';
import { SectionHeader } from './SectionHeader';

interface PlaceOrderBodyProps {
  data: PlaceOrderData;
  choices: OrderChoices;
  /**
   * Takes only the choices that change, such as `{ ticketCount: 2 }`. The view model merges them
   * into the others.
   */
  onChoose: (choices: Partial<OrderChoices>) => void;
  onOpenWallet: () => unknown;
}

export function PlaceOrderBody({ data, choices, onChoose, onOpenWallet }: PlaceOrderBodyProps) {
  const { summary, order, isWaiting } = data;
  // With an order, this is the price shown. Before, the price row gets the price of one ticket and
  // the count instead, and this amount only decides about the payment methods: at 0, there are
  // none to choose.
  const amount = computeAmount(data, choices);
  // Asks the same function as the button in the footer, so that inputs and button agree on when
  // the person can order.
  const { action } = describeConfirmButton(data, choices, usePresentTime());
  /** False while the inputs couldn't be sent. */
  const isFillable = !order && action === 'pay';
  const refundRules = selectRefundRules(data);
  // Appears beside the refund policy and, if people can be insured, also in that section's header.
  // For the waiting list, it is left out of both.
  const refundLabel = !isWaiting && refundRules.policy && <RefundPolicyLabel />;
  return (
    <>
      <OrderCampaignCard summary={summary} />
      <CountRow data={data} choices={choices} isLocked={!isFillable} onChoose={onChoose} />
      {order && <OrderNote status={order.status} onOpenWallet={onOpenWallet} />}
      {order ? (
        <PriceRow title="支付金额" price={amount} />
      ) : (
        <PriceRow title="支付金额" price={summary.price} count={countTickets(data, choices)} />
      )}
      {amount > 0 && action === 'pay' && (
        <PayMethods
          className={styles.payMethods}
          chosen={choices.payMethod}
          onChoose={(payMethod) => onChoose({ payMethod })}
        />
      )}
      {isFillable && summary.hasInsurance && (
        <InsuranceSection
          campaignId={summary.campaignId}
          identities={choices.identities}
          label={refundLabel}
          onChange={(identities) => onChoose({ identities })}
        />
      )}
      {isFillable && summary.questionnaireId && (
        <QuestionnaireSection
          questionnaireId={summary.questionnaireId}
          isAnswered={choices.questionnaire !== undefined}
          onAnswer={(questionnaire) => onChoose({ questionnaire })}
        />
      )}
      <section className={styles.section}>
        <SectionHeader icon={<HandCoins size={20} />} title="退款政策">
          {refundLabel}
        </SectionHeader>
        <p className={styles.note}>{describePayout(data)}</p>
        {isWaiting && <h3 className={styles.afterwards}>候补成功后</h3>}
        <RefundPolicyRulesCard {...refundRules} />
      </section>
      <section className={styles.terms}>
        <SectionHeader icon={<TriangleAlert size={20} />} title="免责声明" />
        {isWaiting && <WaitingListRules />}
        <p className={styles.disclaimer}>{disclaimer}</p>
      </section>
    </>
  );
}

/**
 * `PlaceOrderSkeleton` copies this card with a picture of the same size, so a change of the layout
 * here belongs there too.
 */
function OrderCampaignCard({ summary }: { summary: OrderCampaignSummary }) {
  const { coverUrl, title, groupName, placeName } = summary;
  return (
    <div className={styles.card}>
      <AppImage src={coverUrl} width={96} height={72} radius={3} />
      <div className={styles.facts}>
        <h2>{title}</h2>
        {groupName && <p className={styles.group}>{groupName}</p>}
        <p className={styles.place}>
          <MapPin size={20} />
          <span>{placeName}</span>
        </p>
        <p className={styles.time}>
          <Clock size={20} />
          <span>{formatCampaignTimeRange(summary)}</span>
        </p>
      </div>
    </div>
  );
}

interface CountRowProps extends Pick<PlaceOrderBodyProps, 'data' | 'choices' | 'onChoose'> {
  /**
   * True with an order, but also without one if the button offers anything other than `pay`.
   */
  isLocked: boolean;
}

/**
 * Locks the stepper by setting both bounds to the count: with 2 tickets, `min` and `max` are 2.
 * Otherwise the count can go from 1 to what `findMaxTicketCount` allows.
 */
function CountRow({ data, choices, isLocked, onChoose }: CountRowProps) {
  const { order, isWaiting } = data;
  // At 0, there is no limit per person to show. The waiting list then has a hint of its own, that
  // each request is for one ticket.
  const maxPerPerson = data.summary.ticketCountLimit;
  // The price row uses the same function, so that the number here and the one in the price can't
  // differ.
  const count = countTickets(data, choices);
  // An order has reserved its places, so the remaining number doesn't matter any more.
  const state = order ? '订单已生成' : `剩余${countRemaining(data)}张`;
  return (
    <>
      <FormRow
        title={
          <span className={styles.count}>
            购票数量<small> ({state})</small>
          </span>
        }
        value={
          <Stepper
            name="购票数量"
            value={count}
            min={isLocked ? count : 1}
            max={isLocked ? count : findMaxTicketCount(data)}
            onChange={(ticketCount) => onChoose({ ticketCount })}
          />
        }
      />
      {!order && maxPerPerson > 0 && <p className={styles.hint}>每人限购{maxPerPerson}张</p>}
      {!order && maxPerPerson === 0 && isWaiting && <p className={styles.hint}>每次只能候补1张</p>}
      {isWaiting && <p className={styles.hint}>{waitingNotice}</p>}
    </>
  );
}

/**
 * A status without an entry in `orderNotes` shows no note. The button to the wallet is only there
 * while the order is unpaid, as the count can then still be changed by cancelling and ordering
 * again.
 */
function OrderNote({ status, onOpenWallet }: { status: number; onOpenWallet: () => unknown }) {
  const note = orderNotes[status];
  return (
    <>
      {note && <p className={styles.hint}>{note}</p>}
      {status === OrderStatus.create && (
        <button type="button" className={styles.changeCount} onClick={onOpenWallet}>
          要改数量，请先到票夹取消支付
          <ChevronRight size={14} aria-hidden />
        </button>
      )}
    </>
  );
}

/**
 * Each rule is its own key, so the texts must differ from each other.
 */
function WaitingListRules(): ReactNode {
  return (
    <div className={styles.rules}>
      <h3>候补规则</h3>
      {waitingListRules.map((rule) => (
        <p key={rule}>{rule}</p>
      ))}
    </div>
  );
}
