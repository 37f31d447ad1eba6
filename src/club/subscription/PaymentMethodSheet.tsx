/*
 * Shows the payment methods for one price and resolves with the method that is marked when the
 * user confirms. The choice stays local to the sheet until then, so a cancel passes nothing on.
 */
import { useState } from 'react';
import { PayMethods } from '#/payment/shared/PayMethods';
import type { PayMethod } from '#/payment/shared/payOrder';
import type { Plan } from '#/proto/gen/subscription_pb';
import { PillButton } from '#/widgets/controls/PillButton';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { formatPrice, isPayable, readFen } from '#/widgets/format/price';
import { showTitledBottomSheet } from '#/widgets/sheet/bottomSheet';
import styles from './purchase.module.css';

/** Resolves with the chosen payment method, or with undefined after a cancel. */
export const showPaymentMethodSheet = (price: Plan['price']) =>
  showTitledBottomSheet<PayMethod>('选择支付方式', 304, <PaymentMethodSheet price={price} />);

/**
 * The price serves both as the button's text and as its condition: a price that isn't payable
 * disables the confirmation.
 */
export function PaymentMethodSheet({ price }: Pick<Plan, 'price'>) {
  // One method is marked from the start, so the user can confirm without choosing.
  const [method, setMethod] = useState<PayMethod>('wechat');
  const answer = useAnswer<PayMethod>();
  return (
    <div className={styles.payment}>
      <PayMethods
        className={styles.methods}
        chosen={method}
        onChoose={setMethod}
        weChatName="微信支付"
      />
      <PillButton
        size="medium"
        tone="dark"
        disabled={!isPayable(readFen(price))}
        onClick={() => answer(method)}
      >
        {`确认支付 ￥${formatPrice(price)}`}
      </PillButton>
    </div>
  );
}
