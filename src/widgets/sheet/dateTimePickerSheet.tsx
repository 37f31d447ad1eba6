/*
 * Asks for a single date or time with wheels. The limits are settled first, then the initial value
 * is fitted to them, and from then on the wheels update the value until the confirm button answers
 * with it.
 */
import { useState } from 'react';
import { AppButton } from '../controls/AppButton';
import { useAnswer } from '../dialog/useAnswer';
import { DateTimeWheels } from '../input/DateTimeWheels';
import { clampDate, type DateTimePickerMode } from '../input/dateColumns';
import { pushSheet } from './Sheet';
import styles from './sheet.module.css';
import { ValueSheet } from './ValueSheet';

interface DateTimePickerSheetOptions {
  /** The earliest allowed time. */
  min?: Date;
  /** The latest allowed time. By default now, or no limit when `min` is set. */
  max?: Date;
  confirmText?: string;
  initialValue?: Date;
}

export function showDateTimePickerSheet(
  mode: DateTimePickerMode,
  title: string,
  options: DateTimePickerSheetOptions = {},
): Promise<Date | undefined> {
  return pushSheet<Date>(<DateTimePickerSheet mode={mode} title={title} {...options} />);
}

function DateTimePickerSheet({
  mode,
  title,
  min,
  max: latest,
  confirmText = '保存',
  initialValue,
}: DateTimePickerSheetOptions & { mode: DateTimePickerMode; title: string }) {
  // Kept in state, so that the default maximum doesn't move with each render.
  const [now] = useState(() => new Date());
  // With neither limit given, the maximum is now. With only `min`, there is none, because a
  // minimum in the future would otherwise leave no valid time.
  const max = latest ?? (min ? undefined : now);
  // Uses the same limits as the wheels, since confirming without a turn answers with this very
  // value.
  const [value, setValue] = useState(() => clampDate(initialValue ?? now, { min, max }));
  const answer = useAnswer<Date>();
  return (
    <ValueSheet
      title={title}
      next={
        <AppButton kind="primary" onClick={() => answer(value)}>
          {confirmText}
        </AppButton>
      }
    >
      <div className={styles.wheels}>
        <DateTimeWheels mode={mode} value={value} onChange={setValue} min={min} max={max} />
      </div>
    </ValueSheet>
  );
}
