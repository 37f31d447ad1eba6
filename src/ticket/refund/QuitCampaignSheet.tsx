/*
 * Shows the sheet on which the user picks a way to return a ticket, and resolves with the option
 * picked. The options depend on the time, so the form lists them once when it opens and again on
 * submit, and answers only if the chosen terms are still the same. The sheet sends no refund
 * itself: the caller acts on the road of the returned option.
 */
import { useState } from 'react';
import { wrapAsViewState } from '#/data/viewState';
import { rememberPlace } from '#/navigation/place';
import { computeTicketPrice, loadOrder } from '#/payment/shared/placedOrder';
import { showRefundPolicySheet } from '#/post/shared/refund/refundPolicySheet';
import { effectiveRefundPolicy } from '#/post/shared/refund/refundTiers';
import type { Campaign } from '#/proto/gen/peltra/campaign_pb';
import { PillButton } from '#/widgets/controls/PillButton';
import { Stepper } from '#/widgets/controls/Stepper';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { readTime } from '#/widgets/format/dateTime';
import { showAppBottomSheet } from '#/widgets/sheet/bottomSheet';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import { RefundOptionCard } from './RefundOptionCard';
import styles from './refund.module.css';
import { listRefundOptions, type RefundOption } from './refundOptions';

/**
 * Keyed by the kind of the option. 'waiting' has no entry, so the rendering below must skip that
 * kind before it looks up its texts.
 */
const texts = {
  voluntary: { title: '自愿退款', tip: 'Tips：立即确认，按以下退款政策说明退款' },
  arranged: {
    title: '特殊原因协商退款',
    tip: 'Tips：协商退款若不符合主理人要求或特殊原因的，主理人有权拒绝，可能导致无法退款',
  },
};

/**
 * Passes false for the waiting list: quitCampaign opens this sheet only for tickets that aren't
 * waiting.
 */
const listOptions = (campaign: Campaign) => listRefundOptions(campaign, false, new Date());

/** Resolves with the chosen way to return the ticket. */
export function showQuitCampaignSheet(
  campaign: Campaign,
  orderId: string,
): Promise<RefundOption | undefined> {
  return showAppBottomSheet(<QuitCampaignForm campaign={campaign} orderId={orderId} />, {
    title: '下车',
    height: 460,
  });
}

function QuitCampaignForm({ campaign, orderId }: { campaign: Campaign; orderId: string }) {
  const answer = useAnswer<RefundOption>();
  const [count, setCount] = useState(1);
  // Computed once when the sheet opens. Rendering again must not silently swap the terms the user
  // is reading; only submit replaces them.
  const [options, setOptions] = useState(() => listOptions(campaign));
  // Holds the kind and not the option, so it can be looked up both in the displayed list and in a
  // fresh one.
  const [chosenKind, setChosenKind] = useState<RefundOption['kind']>();

  function submit() {
    if (count < 1) return showTextToast('未选择退票张数');
    const chosen = options.find(({ kind }) => kind === chosenKind);
    if (!chosen) return showTextToast('未选择退票原因');
    // A deadline may have passed while the sheet was open.
    const current = listOptions(campaign);
    const same = current.find(({ kind }) => kind === chosenKind);
    // Answers with the fresh option, because its road can differ under equal terms: 'arranged'
    // keeps its text when the deadline turns 'confirm' into 'reason'. With a tier of 24 hours and
    // 50%, 'voluntary' changes its text from 100% to 50% at that hour, so the user has to choose
    // again.
    if (same?.terms === chosen.terms) return answer(same);
    setOptions(current);
    setChosenKind(undefined);
    if (same) return showTextToast('退款比例已变化，请重新选择');
    // Only 'voluntary' can vanish from the list, either because the campaign has begun or because
    // the deadline has passed without any tier. An unset start is compared as 0 and so counts as
    // begun, as it does in listRefundOptions.
    const hasBegun = new Date() > (readTime(campaign.startTime) ?? 0);
    showTextToast(hasBegun ? '活动已经开始，无法申请随时退' : '随时可退的时间已过，请重新选择');
  }

  /** Shows amounts only if the paid price is known. */
  async function explain() {
    const isHere = rememberPlace();
    const { data: order } = await showLoadingWhile(
      '加载中...',
      wrapAsViewState(loadOrder(orderId)),
    );
    if (!isHere()) return;
    // Undefined if the order couldn't be loaded. Spreading undefined adds nothing, so the sheet
    // then opens without a price.
    const price = order && { price: computeTicketPrice(order) };
    const { startTime, quitDeadline: deadline } = campaign;
    const policy = effectiveRefundPolicy(campaign);
    await showRefundPolicySheet({ policy, startTime, deadline, ...price });
  }

  return (
    <div className={styles.sheet}>
      <p className={styles.count}>可退票数量·{count}张</p>
      <div className={styles.tickets}>
        我领取的票
        <Stepper value={count} min={0} max={1} onChange={setCount} name="退票张数" />
      </div>
      <h3 className={styles.heading}>选择退票原因</h3>
      {options.map(({ kind, terms }) => {
        // Also narrows the type of kind to the keys of texts.
        if (kind === 'waiting') return null;
        return (
          <RefundOptionCard
            key={kind}
            {...texts[kind]}
            subtitle={terms}
            isChosen={kind === chosenKind}
            onChange={(isChosen) => setChosenKind(isChosen ? kind : undefined)}
            onMore={kind === 'voluntary' ? explain : undefined}
          />
        );
      })}
      <div className={styles.submit}>
        <PillButton tone="dark" onClick={submit}>
          申请退票·{count}张
        </PillButton>
      </div>
    </div>
  );
}
