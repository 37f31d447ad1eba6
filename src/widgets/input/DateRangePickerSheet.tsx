/*
 * Asks for a date range in two steps that share one draft. The functions from `dateRange` create
 * and change the draft, while this component only picks what the current step shows. Each turn of
 * a wheel goes through `turnDateRange`, and nothing reaches the caller before the confirm button
 * of the end step hands over both dates.
 */
import { ChevronLeft, ChevronRight } from 'lucide-react';
import { useState } from 'react';
import { AppButton } from '../controls/AppButton';
import { DateTimeWheels } from './DateTimeWheels';
import { goToBeginStep, goToEndStep, newDateRangeDraft, turnDateRange } from './dateRange';
import styles from './sheetContents.module.css';

interface DateRangePickerSheetProps {
  start?: Date;
  end?: Date;
  onCancel: () => void;
  onConfirm: (range: { start: Date; end: Date }) => void;
}

/** Asks for a start and then for an end. As high as the sheet it stands in. */
export function DateRangePickerSheet({
  start: givenStart,
  end: givenEnd,
  onCancel,
  onConfirm,
}: DateRangePickerSheetProps) {
  // The initializer counts for the first render only: `start` or `end` props that change later
  // don't reach the draft.
  const [draft, setDraft] = useState(() =>
    newDateRangeDraft({ start: givenStart, end: givenEnd }, new Date()),
  );
  const { step, start, end, earliestStart } = draft;
  // The step is also the `key` of the wheels. Changing it mounts them afresh, so that no wheel
  // keeps the rows or scroll position of the other date.
  const isBegin = step === 'begin';
  return (
    <div className={styles.range}>
      <header className={styles.header}>
        {isBegin ? (
          <AppButton onClick={onCancel}>取消</AppButton>
        ) : (
          <button
            type="button"
            className={styles.step}
            aria-label="上一步"
            onClick={() => setDraft(goToBeginStep)}
          >
            <ChevronLeft size={22} aria-hidden />
          </button>
        )}
        <h2>{isBegin ? '开始时间' : '结束时间'}</h2>
        {isBegin ? (
          <button
            type="button"
            className={styles.step}
            aria-label="下一步"
            onClick={() => setDraft(goToEndStep)}
          >
            <ChevronRight size={22} aria-hidden />
          </button>
        ) : (
          <AppButton kind="primary" onClick={() => onConfirm({ start, end })}>
            确定
          </AppButton>
        )}
      </header>
      <DateTimeWheels
        key={step}
        mode="dateAndTime"
        value={isBegin ? start : end}
        min={isBegin ? earliestStart : start}
        rowHeight={48}
        onChange={(date) => setDraft((current) => turnDateRange(current, date))}
      />
    </div>
  );
}
