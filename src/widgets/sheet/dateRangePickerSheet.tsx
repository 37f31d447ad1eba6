import { ChevronLeft, ChevronRight } from 'lucide-react';
import { useId, useState } from 'react';
import { AppButton } from '../controls/AppButton';
import { useAnswer } from '../dialog/useAnswer';
import { DateTimeWheels } from '../input/DateTimeWheels';
import {
  type DateRange,
  goToBeginStep,
  goToEndStep,
  newDateRangeDraft,
  turnDateRange,
} from './dateRange';
import { pushSheet, Sheet } from './Sheet';
import { CancelButton, SheetHeader } from './SheetHeader';
import styles from './sheet.module.css';

/** Asks for a start and then for an end, and answers both. */
export function showDateRangePickerSheet(
  range: Partial<DateRange> = {},
): Promise<DateRange | undefined> {
  return pushSheet<DateRange>(<DateRangePickerSheet {...range} />);
}

function DateRangePickerSheet(range: Partial<DateRange>) {
  const [draft, setDraft] = useState(() => newDateRangeDraft(range, new Date()));
  const { step, start, end, earliestStart } = draft;
  const isBegin = step === 'begin';
  const titleId = useId();
  const answer = useAnswer<DateRange>();

  const nextStep = (
    <button
      type="button"
      className={styles.step}
      aria-label="下一步"
      onClick={() => setDraft(goToEndStep)}
    >
      <ChevronRight size={22} aria-hidden />
    </button>
  );
  const previousStep = (
    <button
      type="button"
      className={styles.step}
      aria-label="上一步"
      onClick={() => setDraft(goToBeginStep)}
    >
      <ChevronLeft size={22} aria-hidden />
    </button>
  );
  const confirmButton = (
    <AppButton kind="primary" onClick={() => answer({ start, end })}>
      确定
    </AppButton>
  );

  return (
    <Sheet titleId={titleId}>
      <SheetHeader
        title={isBegin ? '开始时间' : '结束时间'}
        titleId={titleId}
        leading={isBegin ? <CancelButton /> : previousStep}
        trailing={isBegin ? nextStep : confirmButton}
      />
      <div className={styles.wheels}>
        <DateTimeWheels
          key={step}
          mode="dateAndTime"
          value={isBegin ? start : end}
          min={isBegin ? earliestStart : start}
          rowHeight={48}
          onChange={(date) => setDraft((current) => turnDateRange(current, date))}
        />
      </div>
    </Sheet>
  );
}
