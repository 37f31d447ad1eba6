import { peltraClient } from '#/data/clients';
import { AppException, CodedException, ErrorCode } from '#/data/errors';
import { describeRpcError } from '#/data/viewState';
import { buildMiniProgramPath } from '#/navigation/miniProgramPath';
import { awaitReturn, openPaymentWindow } from '#/platform/payment/paymentWindow';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { formatYuan } from '#/widgets/format/price';
import { showTextToast } from '#/widgets/toast/toasts';
import { openWeChatMiniProgram } from '#/widgets/wechat/weChat';

export type PayMethod = 'wechat' | 'alipay';

export interface DuePayment {
  orderId: string;
  /** In fen. */
  amount: number;
  /** Shown on the payment page. */
  recipientName: string;
}

/** Creates the order, or reads it again. If it returns undefined, nothing is paid. */
type PreparePayment = () => Promise<DuePayment | undefined>;

interface PaymentQuestion {
  title: string;
  message: string;
  /** The button for "paid". `cancelText` is the one for "not paid". */
  confirmText: string;
  cancelText: string;
}

/** For purchases from the platform itself. */
export const paymentQuestion: PaymentQuestion = {
  title: '提示',
  message: '是否完成支付',
  cancelText: '未完成支付',
  confirmText: '已完成支付',
};

/**
 * Opens the payment page, then asks the person whether they have paid, since the page doesn't report it. Only the
 * backend knows: read the order again. Returns undefined if there was nothing to pay or the page didn't open. Must be
 * called during the tap itself.
 */
export async function payOrder(
  method: PayMethod,
  prepare: PreparePayment,
  { title, ...question }: PaymentQuestion,
): Promise<boolean | undefined> {
  const pay = method === 'alipay' ? payWithAlipayH5 : payWithWeChatMiniProgram;
  if (!(await pay(prepare))) return undefined;
  return (await showConfirmDialog(title, question)) === 'right';
}

/** For errors before the payment page: nothing has been paid. */
export function explainPaymentFailure(error: unknown): void {
  if (error instanceof CodedException && error.code === ErrorCode.network) {
    showTextToast('网络不太好，请再试一次，不会重复付款');
    return;
  }
  if (!(error instanceof AppException)) console.error(error);
  showTextToast(describeRpcError(error));
}

async function payWithWeChatMiniProgram(prepare: PreparePayment): Promise<boolean> {
  const payment = await prepare();
  if (!payment) return false;
  const { orderId, amount, recipientName } = payment;
  const price = formatYuan(amount);
  const query = { orderId, payerName: '', recipientName, price };
  return openWeChatMiniProgram(buildMiniProgramPath('packages/payment/pages/pay/index', query));
}

async function payWithAlipayH5(prepare: PreparePayment): Promise<boolean> {
  const paymentWindow = openPaymentWindow('正在打开支付宝…');
  if (!paymentWindow) {
    showTextToast('支付宝打不开，请允许浏览器打开新窗口');
    return false;
  }
  const url = await prepare()
    .then((payment) => payment && findAlipayUrl(payment))
    .catch((error) => {
      paymentWindow.close();
      throw error;
    });
  if (!url) {
    paymentWindow.close();
    return false;
  }
  paymentWindow.leaveFor(url);
  await awaitReturn();
  return true;
}

async function findAlipayUrl({ orderId }: DuePayment): Promise<string> {
  const request = { orderId, choice: { case: 'alipayH5' as const, value: {} } };
  const { choice } = await peltraClient().callPayOrder(request);
  const url = choice.case === 'alipayH5' ? choice.value.alipayH5Url : '';
  if (!/^https?:/.test(url)) throw new AppException('支付宝暂时打不开，请换一种支付方式');
  return url;
}
