/*
 * Lets the user pick one refund policy for the campaign, either a standard one or a preset time
 * span from a wheel. `chooseRefundPolicy` passes the gate first, then opens the sheet with the
 * current draft and hands the answer to the model. The sheet keeps tab, policy and wheel position
 * in its own state, so nothing reaches the model before the confirm button answers. Switching tabs
 * keeps what was picked in the other one.
 */
import { useState } from 'react';
import { RefundPolicyLabel } from '#/post/shared/refund/RefundPolicyLabel';
import { AppButton } from '#/widgets/controls/AppButton';
import { TextTabBar } from '#/widgets/controls/TextTabBar';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { TextWheel } from '#/widgets/input/TextWheel';
import { Wheels } from '#/widgets/input/Wheels';
import { ChoiceRow } from '#/widgets/row/ChoiceRow';
import { pushSheet } from '#/widgets/sheet/Sheet';
import { ValueSheet } from '#/widgets/sheet/ValueSheet';
import { showTextToast } from '#/widgets/toast/toasts';
import type { CampaignDraft } from '../draft/campaignDraft';
import {
  refundPolicyPresets,
  type StandardRefundPolicy,
  standardRefundPolicies,
} from '../draft/refundPolicies';
import type { EditorViewModel, RefundChoice } from '../EditorViewModel';
import styles from './groups.module.css';
import { passGate } from './passGate';

export async function chooseRefundPolicy(model: EditorViewModel): Promise<void> {
  // The gate comes before the sheet, so nobody makes a choice that is then refused.
  if (!(await passGate(model, 'refundPolicy'))) return;
  const choice = await pushSheet<RefundChoice>(<RefundPolicySheet {...model.state.draft} />);
  // Without an answer the draft keeps its policy.
  if (choice) model.setRefund(choice);
}

const modes = [{ name: '标准退款政策' }, { name: '自定义退款政策' }];
/**
 * These two are positions in `modes`, because the tab bar works with indexes. Reordering `modes`
 * means changing them too.
 */
const standardMode = 0;
const customMode = 1;

const policies = Object.keys(standardRefundPolicies) as StandardRefundPolicy[];
/**
 * Keeps the order of `refundPolicyPresets`, so that one wheel index fits both lists.
 */
const presetTexts = refundPolicyPresets.map(({ text }) => text);
/**
 * Where the wheel starts when no preset has been chosen: at the preset with 24 hours.
 */
const usualHours = 24;
/**
 * The frame and the wheel inside it get the same height, so both must use this constant.
 */
const rowHeight = 50;

type RefundPolicySheetProps = Pick<CampaignDraft, 'standardRefundPolicy' | 'refundPreset'>;

/** Only the choice in the open tab counts. */
function RefundPolicySheet({ standardRefundPolicy, refundPreset }: RefundPolicySheetProps) {
  const answer = useAnswer<RefundChoice>();
  // Opens on the custom tab only if a preset was chosen before, otherwise on the standard tab.
  const [mode, setMode] = useState(refundPreset ? customMode : standardMode);
  const [policy, setPolicy] = useState(standardRefundPolicy);
  // Looks the preset up by its hours, so the draft needn't hold the same object as the list. If
  // none matched, the index would be -1 and `confirm` would find no preset.
  const [presetIndex, setPresetIndex] = useState(() => {
    const { hours } = refundPreset ?? { hours: usualHours };
    return refundPolicyPresets.findIndex((preset) => preset.hours === hours);
  });

  // Answers with just one of the two keys, chosen by the open tab. A second tap on a standard
  // policy clears it. Confirming then shows the toast and gives no answer.
  function confirm() {
    const preset = refundPolicyPresets[presetIndex];
    if (mode === customMode && preset) return answer({ refundPreset: preset });
    if (mode === standardMode && policy) return answer({ standardRefundPolicy: policy });
    showTextToast('没有选择退款政策');
  }

  return (
    <ValueSheet
      title="退款政策"
      next={
        <AppButton kind="primary" onClick={confirm}>
          确定
        </AppButton>
      }
    >
      <TextTabBar items={modes} selectedIndex={mode} onSelect={setMode} isStretched />
      <div className={styles.refund}>
        {mode === standardMode ? (
          <>
            <p className={styles.tip}>
              TIPS:使用Peltra标准退款政策会获得Peltra认证 <RefundPolicyLabel />
              <br />
              用户申请退款时，Peltra将按照标准退款政策规定的比例自动进行退款，无需管理员审核。
            </p>
            <div className={styles.policies} role="radiogroup" aria-label="标准退款政策">
              {policies.map((choice) => (
                <ChoiceRow
                  key={choice}
                  note={standardRefundPolicies[choice].description}
                  isChosen={choice === policy}
                  onChoose={() => setPolicy(choice === policy ? undefined : choice)}
                >
                  {standardRefundPolicies[choice].label}
                </ChoiceRow>
              ))}
            </div>
          </>
        ) : (
          <>
            <p className={styles.tip}>
              TIPS：选择以下时间段，申请下车退款100%，超过选择的时间段，申请下车需要主理人审核~
            </p>
            <div className={styles.presets}>
              <Wheels rowHeight={rowHeight}>
                <TextWheel
                  name="自定义退款政策"
                  texts={presetTexts}
                  index={presetIndex}
                  rowHeight={rowHeight}
                  onChange={setPresetIndex}
                />
              </Wheels>
            </div>
          </>
        )}
      </div>
    </ValueSheet>
  );
}
