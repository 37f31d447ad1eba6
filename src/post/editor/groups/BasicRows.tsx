/*
 * Shows the headcount, the price and, where the campaign can have it, the insurance of one group.
 * The rows keep no state: they display `group` and pass taps to actions that ask for a value and
 * write it to the model. They read `model.state` while rendering, so they show fresh values only
 * when the parent renders again.
 */
import { CircleHelp } from 'lucide-react';
import { formatYuan } from '#/widgets/format/price';
import { FormRow } from '#/widgets/row/FormRow';
import { FormSection } from '#/widgets/row/FormSection';
import type { CampaignGroupDraft } from '../draft/campaignDraft';
import { getGroupInsurance } from '../draft/insurance';
import type { EditorViewModel } from '../EditorViewModel';
import { isLocked } from './gates';
import { enterHeadcount, enterPrice } from './groupActions';
import styles from './groups.module.css';
import { chooseInsurance, explainInsurance } from './insuranceSheet';
import { lockedText } from './passGate';

export interface GroupProps {
  model: EditorViewModel;
  group: CampaignGroupDraft;
}

/** The rows that both templates show. */
export function BasicRows({ model, group }: GroupProps) {
  // A headcount of 0 means not chosen yet and shows the hint. A price of 0 is a real value, so
  // only `undefined` shows the hint there.
  const { headcount, price } = group;
  return (
    <FormSection hasLines>
      <FormRow
        title="*活动人数"
        value={headcount > 0 && `最多${headcount}人`}
        hint="请选择"
        onClick={() => enterHeadcount(model, group)}
      />
      <FormRow
        title="*活动价格"
        value={price !== undefined && <span>每人 ¥{formatYuan(price)}</span>}
        hint="￥0.00/人"
        onClick={() => enterPrice(model, group)}
      />
      {model.state.insuranceCanApply && <InsuranceRow model={model} group={group} />}
    </FormSection>
  );
}

function InsuranceRow({ model, group }: GroupProps) {
  const plan = getGroupInsurance(model.state, group);
  const title = (
    <>
      *添加保险
      <CircleHelp className={styles.helpIcon} size={16} aria-hidden />
    </>
  );
  // The icon in the title is only decoration. Help opens from the separate button after the row,
  // which carries the label for screen readers.
  return (
    <div className={styles.insurance}>
      <FormRow
        title={title}
        value={plan && `${plan.title} ¥${plan.price}/人`}
        hint="选择运动意外保障方案"
        lockedReason={isLocked('insurance', model.state.mode, group) ? lockedText : undefined}
        onClick={() => chooseInsurance(model, group)}
      />
      <button
        type="button"
        className={styles.help}
        aria-label="运动意外保障方案说明"
        onClick={explainInsurance}
      />
    </div>
  );
}
