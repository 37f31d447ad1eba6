/*
 * Asks for a date range in two steps within one sheet. A single draft holds both dates and the
 * current step; the buttons and the wheels change it only through the functions of `dateRange`,
 * and the step decides which title, buttons, value and minimum are shown. Only the confirm button
 * of the second step answers with the range.
 */
import { ChevronLeft, ChevronRight } from 'lucide-react';
import { useState } from 'react';
import { AppButton } from '../controls/AppButton';
import { IconLabelButton } from '../controls/IconLabelButton';
import { useAnswer } from '../dialog/useAnswer';
import { DateTimeWheels } from '../input/DateTimeWheels';
import {
  type DateRange,
  findEarliestEnd,
  goToBeginStep,
  goToEndStep,
  newDateRangeDraft,
  turnDateRange,
} from './dateRange';
import { pushSheet } from './Sheet';
import styles from './sheet.module.css';
import { ValueSheet } from './ValueSheet';

/** Asks for a start and then for an end. Resolves with both. */
export function showDateRangePickerSheet(
  range: Partial<DateRange> = {},
): Promise<DateRange | undefined> {
  return pushSheet<DateRange>(<DateRangePickerSheet {...range} />);
}

function DateRangePickerSheet(range: Partial<DateRange>) {
  // The initializer runs once, so the current time that limits the start stays the same while the
  // sheet is open.
  const [draft, setDraft] = useState(() => newDateRangeDraft(range, new Date()));
  const { step, start, end, earliestStart } = draft;
  const isBegin = step === 'begin';
  const answer = useAnswer<DateRange>();
  // The step is the key of the wheels, so each step mounts new ones with its own value and
  // minimum. For a start at 8:00, the end can be 8:01 at the earliest. In the first step `back` is
  // false, which makes `ValueSheet` show its cancel button.
  return (
    <ValueSheet
      title={isBegin ? '开始时间' : '结束时间'}
      back={
        !isBegin && (
          <IconLabelButton
            className={styles.step}
            icon={<ChevronLeft size={22} />}
            name="上一步"
            onClick={() => setDraft(goToBeginStep)}
          />
        )
      }
      next={
        isBegin ? (
          <IconLabelButton
            className={styles.step}
            icon={<ChevronRight size={22} />}
            name="下一步"
            onClick={() => setDraft(goToEndStep)}
          />
        ) : (
          <AppButton kind="primary" onClick={() => answer({ start, end })}>
            确定
          </AppButton>
        )
      }
    >
      <div className={styles.wheels}>
        <DateTimeWheels
          key={step}
          mode="dateAndTime"
          value={isBegin ? start : end}
          min={isBegin ? earliestStart : findEarliestEnd(draft)}
          rowHeight={48}
          onChange={(date) => setDraft((current) => turnDateRange(current, date))}
        />
      </div>
    </ValueSheet>
  );
}
