/*
 * Shows WeChat and Alipay as a group of radio rows and holds no state: the parent passes the
 * chosen method and must update it when onChoose reports a tap.
 */
import { ChoiceRow } from '#/widgets/row/ChoiceRow';
import aliPayUrl from './assets/ali_pay.svg';
import weChatPayUrl from './assets/wechat_pay.svg';
import type { PayMethod } from './payOrder';

interface PayMethodsProps {
  chosen: PayMethod;
  onChoose: (method: PayMethod) => void;
  /** The name to show for WeChat. */
  weChatName?: string;
  className?: string;
}

/** The payment methods. One is always chosen. */
export function PayMethods({ chosen, onChoose, weChatName = '微信', className }: PayMethodsProps) {
  // Each entry is the method, its visible name and its icon; the order here is the order on the
  // screen.
  const methods: [PayMethod, string, string][] = [
    ['wechat', weChatName, weChatPayUrl],
    ['alipay', '支付宝', aliPayUrl],
  ];
  return (
    <div className={className} role="radiogroup" aria-label="支付方式">
      {methods.map(([method, name, iconUrl]) => (
        <ChoiceRow key={method} isChosen={method === chosen} onChoose={() => onChoose(method)}>
          <img src={iconUrl} width={24} height={24} alt="" />
          {name}
        </ChoiceRow>
      ))}
    </div>
  );
}
