/*
 * Shows tickets, stamps and refund widgets around one made-up campaign. The campaign, its base
 * data and the feed are built once from each other, and Ticket combines the feed with a default
 * card state that each example overrides in part. Dialogs and the quit sheet open from buttons,
 * since they appear above the page.
 */
import { create } from '@bufbuild/protobuf';
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { useState } from 'react';
import { ContactCopiedDialog } from '#/club/shared/ContactCopiedDialog';
import { navigation } from '#/navigation/navigator';
import { CampaignSchema } from '#/proto/gen/peltra/campaign_pb';
import { TicketFeedSchema } from '#/proto/gen/peltra/ticket_pb';
import { TicketUsedDialog } from '#/ticket/actions/TicketUsedDialog';
import { showQuitCampaignSheet } from '#/ticket/refund/QuitCampaignSheet';
import { RefundEstimate } from '#/ticket/refund/RefundEstimate';
import { RefundOptionCard } from '#/ticket/refund/RefundOptionCard';
import { TicketCard, TicketCardSkeleton } from '#/ticket/wallet/TicketCard';
import { TicketStamp, type TicketStampName } from '#/ticket/wallet/TicketStamp';
import type { TicketCardState } from '#/ticket/wallet/ticketCardState';
import { PillButton } from '#/widgets/controls/PillButton';
import { Skeleton } from '#/widgets/stateViews/Skeleton';
import styles from './gallery.module.css';

/**
 * Times are relative to the loading of the module, so the campaign lies ahead whenever the page is
 * opened. Negative hours give a time in the past.
 */
const inHours = (hours: number) => timestampFromDate(new Date(Date.now() + hours * 3_600_000));

/**
 * The times fit together: the start is 20 hours ahead, and the deadline 4 hours ago is 24 hours
 * before that start, the same 24 as in the refund policy. Change one and the others must follow.
 * The walk lasts 26 - 20 = 6 hours.
 */
const campaign = create(CampaignSchema, {
  title: '龙王山云海徒步 · 黄浦江从这里出发',
  startTime: inHours(20),
  endTime: inHours(26),
  quitDeadline: inHours(-4),
  price: { value: '139' },
  refundPolicy: { items: [{ hoursBefore: 24, refundPercent: 50 }] },
});
const base = {
  title: campaign.title,
  poi: { name: '龙王山自然保护区停车场，写着名字的大石头旁边' },
};
/**
 * The base data goes in twice, once under the ticket and once in the bundle, next to the full
 * campaign. Only the outer object needs create, which converts the plain objects inside.
 */
const feed = create(TicketFeedSchema, {
  ticket: { campaign: base },
  bundle: { bundle: { campaign: { base, campaign } } },
});

/**
 * The state that the examples start from; Ticket lays their props over it.
 */
const coming: TicketCardState = {
  stamp: 'wait-start',
  mainAction: 'checkIn',
  pending: undefined,
  canPassOn: true,
  insurance: 'claimable',
  menu: ['quit'],
};

/**
 * A function, so that each tap starts its own second of waiting. The card gets the promise back
 * and can tell when the action has ended.
 */
const soon = () => new Promise((resolve) => setTimeout(resolve, 1000));

/**
 * Takes groupName out first, so that the rest holds card state only. The later spread wins even
 * where a prop is explicitly undefined: insurance={undefined} removes 'claimable' instead of
 * falling back to it.
 */
function Ticket({ groupName = '', ...state }: Partial<TicketCardState> & { groupName?: string }) {
  return (
    <TicketCard
      feed={feed}
      state={{ ...coming, ...state }}
      groupName={groupName}
      insuredName="林小满"
      onOpen={soon}
      onCheckIn={soon}
      onPay={soon}
      onPassOn={soon}
      onInsurance={soon}
      onMenu={soon}
    />
  );
}

/**
 * Takes away everything the default state lets the user do. mainAction has to be present as
 * undefined, because leaving it out would let 'checkIn' through. The stamp is not touched, so the
 * ticket waiting for a refund keeps 'wait-start'.
 */
const nothing = { mainAction: undefined, canPassOn: false, menu: [] };
/**
 * The type makes a name outside the union a compile error, but a stamp newly added to the union
 * does not appear here by itself.
 */
const stamps: TicketStampName[] = [
  'wait-start',
  'staring',
  'ended',
  'used',
  'wait-pay',
  'waiting',
  'refunded',
];

function RefundChoice() {
  const [isChosen, setIsChosen] = useState(false);
  return (
    <RefundOptionCard
      title="自愿退款"
      subtitle="01月01日16:00前申请退款，退款比例50%"
      tip="Tips：立即确认，按以下退款政策说明退款"
      isChosen={isChosen}
      onChange={setIsChosen}
      onMore={soon}
    />
  );
}

const barrier = { barrier: 'var(--color-barrier)' };

/**
 * In the estimate, 3725 remaining seconds are 1 h 2 min 5 s, so hours, minutes and seconds are all
 * different from zero.
 */
export const examples = {
  'TicketCard: coming, unpaid': (
    <>
      <Ticket groupName="环线 14 公里" />
      <Ticket stamp="wait-pay" mainAction="pay" canPassOn={false} insurance={undefined} />
    </>
  ),
  'TicketCard: waiting for a place, for a refund': (
    <>
      <Ticket {...nothing} stamp="waiting" pending="place" insurance="uninsured" />
      <Ticket {...nothing} pending="refund" insurance="insured" />
    </>
  ),
  'TicketCard: used, on its way': (
    <>
      <Ticket {...nothing} stamp="used" insurance="uninsured" />
      <Skeleton>
        <TicketCardSkeleton />
      </Skeleton>
    </>
  ),
  TicketStamp: (
    <div className={styles.row}>
      {stamps.map((name) => (
        <TicketStamp key={name} name={name} />
      ))}
    </div>
  ),
  RefundOptionCard: <RefundChoice />,
  RefundEstimate: (
    <RefundEstimate
      quote={{ refundAmount: campaign.price, remainderSeconds: 3725 }}
      startTime={campaign.startTime}
    />
  ),
  'showQuitCampaignSheet, TicketUsedDialog, ContactCopiedDialog': (
    <div className={styles.row}>
      <PillButton size="small" tone="plain" onClick={() => showQuitCampaignSheet(campaign, '7')}>
        Leave
      </PillButton>
      <PillButton
        size="small"
        tone="plain"
        onClick={() =>
          navigation.pushOverlay(
            <TicketUsedDialog campaign={feed.ticket?.campaign} groupName="" />,
            barrier,
          )
        }
      >
        Check in
      </PillButton>
      <PillButton
        size="small"
        tone="plain"
        onClick={() => navigation.pushOverlay(<ContactCopiedDialog text="peltra-walk" />, barrier)}
      >
        Copy
      </PillButton>
    </div>
  ),
};
