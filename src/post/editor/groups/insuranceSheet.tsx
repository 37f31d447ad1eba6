/*
 * Lets the user choose an insurance plan for one group and decide whether people must fill in
 * their insurance details to sign up. `chooseInsurance` passes the gate, opens the sheet with the
 * group's present choice and stores the answer in the model. The sheet edits its own copy of plan
 * and requirement together, and only the confirm button hands it back. `explainInsurance` stands
 * apart and just shows fixed notes.
 */
import { ShieldCheck, ShieldOff } from 'lucide-react';
import { useState } from 'react';
import { InsurancePlanCode } from '#/proto/gen/peltra/campaign_pb';
import type { InsurancePlan } from '#/proto/gen/peltra/identity_pb';
import { AppButton } from '#/widgets/controls/AppButton';
import { Switch } from '#/widgets/controls/Switch';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { showTitledBottomSheet } from '#/widgets/sheet/bottomSheet';
import { pushSheet } from '#/widgets/sheet/Sheet';
import { ValueSheet } from '#/widgets/sheet/ValueSheet';
import type { CampaignGroupDraft } from '../draft/campaignDraft';
import { getGroupInsurance } from '../draft/insurance';
import type { EditorViewModel, InsuranceChoice } from '../EditorViewModel';
import styles from './groups.module.css';
import { passGate } from './passGate';

/**
 * `WITH_OUT` is a choice: no cover. `UNSPECIFIED` means that nothing has been chosen yet.
 */
const { UNSPECIFIED, WITH_OUT } = InsurancePlanCode;

export async function chooseInsurance(
  model: EditorViewModel,
  group: CampaignGroupDraft,
): Promise<void> {
  // The group goes along because the lock depends on it: while editing, a new group can still
  // change its insurance, a published one can't.
  if (!(await passGate(model, 'insurance', { group }))) return;
  // Without a plan the code falls back to `UNSPECIFIED`, so the sheet starts with nothing chosen.
  const { insurancePlanCode = UNSPECIFIED } = getGroupInsurance(model.state, group) ?? {};
  const choice = await pushSheet<InsuranceChoice>(
    <InsuranceSheet
      plans={model.state.insurancePlans}
      initialChoice={{ insurancePlanCode, requireInsurance: group.requireInsurance }}
    />,
  );
  if (choice) model.setGroupInsurance(group.id, choice);
}

interface InsuranceSheetProps {
  plans: readonly InsurancePlan[];
  initialChoice: InsuranceChoice;
}

function InsuranceSheet({ plans, initialChoice }: InsuranceSheetProps) {
  const answer = useAnswer<InsuranceChoice>();
  const [choice, setChoice] = useState(initialChoice);
  // Only a real plan enables the switch, as without cover there are no details to require.
  const isInsured =
    choice.insurancePlanCode !== WITH_OUT && choice.insurancePlanCode !== UNSPECIFIED;

  /** A second tap on a plan clears the choice. */
  function choose(code: InsurancePlanCode) {
    // Tapping the chosen plan gives `WITH_OUT`. Tapping the card without cover twice changes
    // nothing, as both branches give the same code.
    const insurancePlanCode = code === choice.insurancePlanCode ? WITH_OUT : code;
    // Going without cover also drops the requirement, and choosing a plan afterwards doesn't bring
    // it back. Changing straight from one plan to another keeps it.
    const requireInsurance = insurancePlanCode !== WITH_OUT && choice.requireInsurance;
    setChoice({ insurancePlanCode, requireInsurance });
  }

  return (
    <ValueSheet
      title="选择运动意外保障方案"
      next={
        <AppButton kind="primary" onClick={() => answer(choice)}>
          确定
        </AppButton>
      }
    >
      <p className={styles.planNote}>非竞技比赛类可承保，详见投保后「保单特约」</p>
      <div className={styles.plans}>
        {plans.map((plan) => (
          <PlanCard
            key={plan.insurancePlanCode}
            plan={plan}
            isChosen={plan.insurancePlanCode === choice.insurancePlanCode}
            onChoose={() => choose(plan.insurancePlanCode)}
          />
        ))}
      </div>
      <div className={styles.requirement}>
        开启后，报名活动必须填写投保信息
        <Switch
          name="报名活动必须填写投保信息"
          checked={choice.requireInsurance}
          disabled={!isInsured}
          onChange={(requireInsurance) => setChoice({ ...choice, requireInsurance })}
        />
      </div>
    </ValueSheet>
  );
}

interface PlanCardProps {
  plan: InsurancePlan;
  isChosen: boolean;
  onChoose: () => void;
}

function PlanCard({ plan, isChosen, onChoose }: PlanCardProps) {
  const { title, insuranceAmount, price, originalPrice, insurancePlanCode } = plan;
  // The card without cover is drawn from the same list, but shows dashes in place of prices and
  // has no offer badge.
  const hasCover = insurancePlanCode !== WITH_OUT;
  const Picture = hasCover ? ShieldCheck : ShieldOff;
  return (
    <button type="button" className={styles.plan} aria-pressed={isChosen} onClick={onChoose}>
      {hasCover && <span className={styles.offer}>限时优惠</span>}
      <Picture className={styles.shield} size={56} strokeWidth={1} aria-hidden />
      <span>{title}</span>
      <b>{insuranceAmount}</b>
      <span className={styles.planPrice}>
        {hasCover ? (
          <>
            ¥{price}
            <small>/人</small>
          </>
        ) : (
          '-'
        )}
      </span>
      <small>{hasCover ? `原价${originalPrice}/人` : '-'}</small>
    </button>
  );
}

/**
 * The texts also serve as React keys, so no two may be equal.
 */
const insuranceNotes = [
  '运动意外保障价格会根据您所选的活动时间范围变动而增减',
  '用户报名费用不得低于当前所选运动意外保障的价格',
  '未选择活动开始时间，不能选择运动意外保障',
  '运动意外保障投保年龄范围为1岁（含）-70岁（含）',
  '活动结束后，运动意外保障费用，将从您活动结算收入中扣除',
];

export const explainInsurance = () =>
  showTitledBottomSheet(
    '运动意外保障方案说明',
    400,
    <ul className={styles.notes}>
      {insuranceNotes.map((note) => (
        <li key={note}>{note}</li>
      ))}
    </ul>,
  );
