/*
 * Draws one ticket as an article with a main part and a stub, and a placeholder of the same shape
 * for the time of loading. The card decides nothing about the ticket itself: title, place and
 * times come from the feed, while stamp, buttons, pending note and insurance line follow the state
 * object that the caller has computed. Every press leaves through a callback prop, so the card
 * starts no request and holds no state of its own.
 */
import { Clock, Ellipsis, MapPin, PenLine, ShieldCheck } from 'lucide-react';
import type { ReactNode } from 'react';
import type { TicketFeed } from '#/proto/gen/peltra/ticket_pb';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { PillButton } from '#/widgets/controls/PillButton';
import { SkeletonText } from '#/widgets/stateViews/Skeleton';
import { formatTicketTimeRange } from '../shared/formatTicketTimeRange';
import { TicketStamp } from './TicketStamp';
import styles from './ticketCard.module.css';
import type { TicketCardState } from './ticketCardState';

interface TicketCardProps {
  feed: TicketFeed;
  state: TicketCardState;
  /** Undefined until loaded, after the ticket. */
  groupName: string | undefined;
  /**
   * Can still be empty while the state is already 'insured', because a policy number alone is
   * enough for that state. The button then reads 已保障 without a name until the name arrives.
   */
  insuredName: string;
  onOpen: () => unknown;
  onCheckIn: () => unknown;
  onPay: () => unknown;
  onPassOn: () => unknown;
  onInsurance: () => unknown;
  onMenu: () => unknown;
}

/**
 * The card looks these texts up by `pending`, so a new value in TicketCardState needs a text here
 * too.
 */
const pendingTexts = {
  place: '有人下车后，按候补顺序上车',
  refund: '退票申请中，等主理人回复',
};

/** A paper ticket with a stub. The stub is torn off when the ticket was used or refunded. */
export function TicketCard({
  feed,
  state,
  groupName,
  insuredName,
  onOpen,
  onCheckIn,
  onPay,
  onPassOn,
  onInsurance,
  onMenu,
}: TicketCardProps) {
  // The default covers a missing bundle. The count shows only on the pay button and only above
  // one: 3 gives 去支付（3张）, since one card stands for the whole unpaid order.
  const { count = 1 } = feed.bundle?.bundle ?? {};
  // Each level of the message may be absent. The empty fallback leaves both names undefined, so
  // the card renders blank facts instead of throwing.
  const { base, campaign } = feed.bundle?.bundle?.campaign ?? {};
  // The data attributes below end in `|| undefined` because React would write a false value as
  // data-short="false", which a selector for the bare attribute still matches.
  const { stamp, mainAction, pending, canPassOn, insurance, menu } = state;
  return (
    <article
      className={styles.ticket}
      data-short={!(mainAction || pending) || undefined}
      data-torn={['used', 'refunded'].includes(stamp) || undefined}
    >
      <div className={styles.main}>
        <h2>
          <button type="button" className={styles.title} onClick={onOpen}>
            {campaign?.title}
          </button>
        </h2>
        {groupName && <p className={styles.group}>{groupName}</p>}
        <Fact icon={<MapPin size={16} aria-hidden />}>{base?.poi?.name}</Fact>
        <Fact icon={<Clock size={16} aria-hidden />}>
          {formatTicketTimeRange(campaign?.startTime, campaign?.endTime)}
        </Fact>
        {insurance && (
          <Fact icon={<ShieldCheck size={16} aria-hidden />}>
            <Insurance state={insurance} name={insuredName} onOpen={onInsurance} />
          </Fact>
        )}
        <div className={styles.next}>
          {mainAction === 'checkIn' && (
            <PillButton className={styles.action} size="small" tone="dark" onClick={onCheckIn}>
              我要验票
            </PillButton>
          )}
          {mainAction === 'pay' && (
            <PillButton className={styles.action} size="small" tone="dark" onClick={onPay}>
              {count > 1 ? `去支付（${count}张）` : '去支付'}
            </PillButton>
          )}
          {pending && <p>{pendingTexts[pending]}</p>}
        </div>
      </div>
      <div className={styles.stub}>
        <div className={styles.menu}>
          {menu.length > 0 && (
            <IconLabelButton
              icon={<Ellipsis size={24} aria-hidden />}
              name="更多操作"
              onClick={onMenu}
            />
          )}
        </div>
        <TicketStamp name={stamp} />
        <div className={styles.passOn}>
          {canPassOn && (
            <PillButton className={styles.action} size="small" onClick={onPassOn}>
              转赠
            </PillButton>
          )}
        </div>
      </div>
    </article>
  );
}

/**
 * The row stays even if its text is empty, so a campaign without a place still shows the icon.
 */
function Fact({ icon, children }: { icon: ReactNode; children: ReactNode }) {
  return (
    <p className={styles.fact}>
      {icon}
      <span>{children}</span>
    </p>
  );
}

interface InsuranceProps {
  /**
   * Undefined is excluded because the card leaves out the whole line in that case, as for an
   * unpaid ticket.
   */
  state: NonNullable<TicketCardState['insurance']>;
  name: string;
  onOpen: () => unknown;
}

/**
 * An uninsured ticket gets plain text, since there is nothing to open. The other two states share
 * one button and one callback, and differ in the text, the pen icon and `data-state`.
 */
function Insurance({ state, name, onOpen }: InsuranceProps) {
  if (state === 'uninsured') return '未保障';
  return (
    <button type="button" className={styles.insurance} data-state={state} onClick={onOpen}>
      {state === 'insured' ? `${name}已保障` : '点击领取保障'}
      {state === 'insured' && <PenLine size={14} aria-label="查看保障" />}
    </button>
  );
}

/**
 * Uses the classes of the real card, so that the layout changes little when the tickets arrive.
 * The widths double as React keys and must therefore differ from each other.
 */
export function TicketCardSkeleton() {
  return (
    <div className={styles.ticket}>
      <div className={styles.main}>
        <h2 className={styles.title}>
          <SkeletonText width="80%" />
        </h2>
        {['55%', '75%', '45%'].map((width) => (
          <p key={width} className={styles.fact}>
            <SkeletonText width={width} />
          </p>
        ))}
      </div>
      <div className={styles.stub} />
    </div>
  );
}
