/*
 * Opens a sheet with two rulers for height and weight and hands the chosen values to the caller's
 * `submit`. The rulers write into a ref, which is read only on saving. Depending on the result,
 * the sheet then closes or stays open for another try.
 */
import { useId, useRef } from 'react';
import { useLeavePage } from '#/navigation/pageHooks';
import closeUrl from '#/widgets/assets/ic_close.svg';
import { IconButton } from '#/widgets/controls/IconButton';
import { PillButton } from '#/widgets/controls/PillButton';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { useUnsavedGuard } from '#/widgets/dialog/useUnsavedGuard';
import { RulerValuePicker } from '#/widgets/ruler/RulerValuePicker';
import { pushSheet, Sheet } from '#/widgets/sheet/Sheet';
import styles from './bodyInfoSheet.module.css';

export interface ProfileBodyInfo {
  heightCm: number;
  weightKg: number;
}

/**
 * Resolves to whether the values were accepted; `true` closes the sheet.
 */
type SubmitBody = (body: ProfileBodyInfo) => Promise<boolean>;

/**
 * Asks for height and weight, which the metrics of workouts need. The sheet stays open when `submit` returns `false`.
 */
export const showBodyInfoSheet = (body: ProfileBodyInfo, submit: SubmitBody) =>
  pushSheet<void>(<BodyInfoEditorSheet body={body} submit={submit} />);

/** The ruler has whole steps only, and one step of weight is half a kilogram. */
const stepsPerKg = 2;

function BodyInfoEditorSheet({ body, submit }: { body: ProfileBodyInfo; submit: SubmitBody }) {
  // A copy, so the caller's object stays unchanged if the sheet is closed without saving. A ref is
  // enough because nothing else in the sheet displays the values, and moving a ruler then causes
  // no render here. An untouched ruler submits its starting value.
  const edited = useRef({ ...body });
  const answer = useAnswer<void>();
  const leavePage = useLeavePage();
  const titleId = useId();

  const [save, isSaving] = useBusyAction(async () => {
    if (await submit(edited.current)) answer();
  });
  useUnsavedGuard(false, isSaving);

  // The rulers are inert during saving, so what they show stays equal to what was submitted.
  return (
    <Sheet titleId={titleId}>
      <div className={styles.sheet}>
        <header className={styles.header}>
          <h2 id={titleId}>维护个人运动档案</h2>
          <IconButton src={closeUrl} name="关闭" onClick={leavePage} />
        </header>
        <p className={styles.purpose}>根据此信息计算运动数据，不会对外展示哟~</p>
        <div className={styles.rulers} inert={isSaving}>
          <RulerValuePicker
            label="身高"
            unit="cm"
            startValue={body.heightCm}
            min={10}
            max={300}
            formatValue={String}
            formatTick={String}
            onChange={(value) => {
              edited.current.heightCm = value;
            }}
          />
          <RulerValuePicker
            label="体重"
            unit="kg"
            startValue={body.weightKg * stepsPerKg}
            min={10 * stepsPerKg}
            max={300 * stepsPerKg}
            formatValue={(value) => (value / stepsPerKg).toFixed(1)}
            formatTick={(value) => String(value / stepsPerKg)}
            onChange={(value) => {
              // Converts steps back to kilograms. A weight of 65.5 kg starts the ruler at step
              // 131; moving it to 132 stores 66. The limits are in steps too, 20 to 600 for 10 to
              // 300 kg.
              edited.current.weightKg = value / stepsPerKg;
            }}
          />
        </div>
        <p className={styles.tip}>TIPS：可在「设置-个人资料-运动档案」中修改~</p>
        <PillButton onClick={save}>提交</PillButton>
      </div>
    </Sheet>
  );
}
