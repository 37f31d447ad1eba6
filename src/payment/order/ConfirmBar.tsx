/*
 * Renders the footer of the order page: a checkbox for the consent, if the campaign requires it,
 * and one button. `describeConfirmButton` derives the label and the action from the data, the
 * choices and the present time. A tap then calls the entry of that name in `actions`, which the
 * page supplies. The bar keeps no state, and the consent goes up through `onChoose`.
 */
import { usePresentTime } from '#/navigation/pageHooks';
import offUrl from '#/widgets/assets/checkbox_off.svg';
import onUrl from '#/widgets/assets/checkbox_on.svg';
import { AssetIcon } from '#/widgets/controls/AssetIcon';
import { PillButton } from '#/widgets/controls/PillButton';
import {
  type ConfirmAction,
  describeConfirmButton,
  lacksConsent,
  type OrderChoices,
} from './orderRules';
import styles from './placeOrder.module.css';
import type { PlaceOrderData } from './placeOrderData';

interface ConfirmBarProps {
  data: PlaceOrderData;
  choices: OrderChoices;
  onChoose: (choices: Partial<OrderChoices>) => void;
  /**
   * `none` needs no handler, because the button is disabled then. Any further action must get an
   * entry here.
   */
  actions: Record<Exclude<ConfirmAction, 'none'>, () => unknown>;
}

/** Without the consent, the button looks disabled but accepts taps, to say what is missing. */
export function ConfirmBar({ data, choices, onChoose, actions }: ConfirmBarProps) {
  const { label, action } = describeConfirmButton(data, choices, usePresentTime());
  const { hasConsented } = choices;
  // Changes only the look. The tap still reaches `pay`, which names what is missing.
  const isPale = action === 'pay' && lacksConsent(data, choices);
  return (
    <>
      {data.summary.requireConsent && action === 'pay' && (
        // biome-ignore lint/a11y/useSemanticElements: once given, the consent stays
        <button
          type="button"
          role="checkbox"
          aria-checked={hasConsented}
          className={styles.consent}
          onClick={() => onChoose({ hasConsented: true })}
        >
          <AssetIcon src={hasConsented ? onUrl : offUrl} size={16} />
          由于本类活动特殊性，勾选后授权主理人查看手机号
        </button>
      )}
      <PillButton
        tone="dark"
        className={`${styles.confirm} ${isPale ? styles.pale : ''}`}
        disabled={action === 'none'}
        onClick={action === 'none' ? undefined : actions[action]}
      >
        {label}
      </PillButton>
    </>
  );
}
