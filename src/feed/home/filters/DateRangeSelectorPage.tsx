/*
 * Lets the user choose a range of days, with a quick choice or by tapping days in a calendar. Both
 * ways write the same `range`, from which each `DayCell` works out its mark. The caller learns
 * nothing until the user confirms, when `answer` gets the completed range. Closing the panel just
 * leaves the page.
 */
import { useEffect, useState } from 'react';
import { useLeavePage } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import type { ChinaHolidaysConfig_Holiday } from '#/proto/gen/peltra/config_pb';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { padTwoDigits } from '#/widgets/format/numbers';
import type { DateRangeSelectorArgs } from '../../routes';
import {
  type CalendarDay,
  completeDateRange,
  type DateRange,
  extendDateRange,
  isSameDay,
  listCalendarDays,
  markDay,
  pickQuickDateRange,
  type QuickDateRange,
  quickDateRanges,
} from './campaignDates';
import styles from './dateRangeSelector.module.css';
import { FilterPanel } from './FilterPanel';
import { loadHolidays, markHoliday } from './holidays';

export default function DateRangeSelectorPage({ args }: PageProps<DateRangeSelectorArgs>) {
  const answer = useAnswer<DateRange>();
  const leavePage = useLeavePage();
  // Fixed when the page opens, so that the calendar and the mark of today agree even if midnight
  // passes. Confirming takes a new `Date` instead, to complete the range by the time of the tap.
  const [today] = useState(() => new Date());
  const [days] = useState(() => listCalendarDays(today));
  // A copy of the caller's choice to start from. Without one, the empty object means that no day
  // is chosen.
  const [range, setRange] = useState<DateRange>(args.range ?? {});
  const [quickRange, setQuickRange] = useState<QuickDateRange>();
  const holidays = useHolidays();

  function pickQuickRange(kind: QuickDateRange) {
    if (kind === quickRange) return;
    setQuickRange(kind);
    setRange(pickQuickDateRange(kind, days));
  }

  // Empties the choice on this page only. The panel stays open, and the caller's dates remain
  // until the user confirms.
  function reset() {
    setQuickRange(undefined);
    setRange({});
  }

  // The row of weekdays starts with 日, Sunday, so the columns match only if `days` starts on a
  // Sunday too.
  return (
    <FilterPanel
      name="选择时间"
      top={args.top}
      onClose={leavePage}
      onReset={reset}
      onConfirm={() => answer(completeDateRange(range, new Date()))}
    >
      <div className={styles.quick}>
        {(Object.keys(quickDateRanges) as QuickDateRange[]).map((kind) => (
          <button
            key={kind}
            type="button"
            aria-pressed={kind === quickRange}
            onClick={() => pickQuickRange(kind)}
          >
            {quickDateRanges[kind]}
          </button>
        ))}
      </div>
      <div className={styles.weekdays} aria-hidden>
        {[...'日一二三四五六'].map((weekday) => (
          <span key={weekday}>{weekday}</span>
        ))}
      </div>
      <div className={styles.days}>
        {days.map((day) => (
          <DayCell
            key={day.date.getTime()}
            day={day}
            isToday={isSameDay(day.date, today)}
            range={range}
            holidays={holidays}
            onPick={() => setRange(extendDateRange(range, day))}
          />
        ))}
      </div>
    </FilterPanel>
  );
}

function useHolidays(): ChinaHolidaysConfig_Holiday[] {
  // Starts empty, so the calendar appears at once and the holiday marks follow when they have
  // loaded.
  const [holidays, setHolidays] = useState<ChinaHolidaysConfig_Holiday[]>([]);
  useEffect(() => {
    loadHolidays().then(setHolidays);
  }, []);
  return holidays;
}

interface DayCellProps {
  day: CalendarDay;
  isToday: boolean;
  range: DateRange;
  holidays: ChinaHolidaysConfig_Holiday[];
  onPick: () => void;
}

function DayCell({ day: { date, isPadding }, isToday, range, holidays, onPick }: DayCellProps) {
  // Undefined for a day without a mark. The same value drives the style, through `data-mark`, and
  // the pressed state for screen readers.
  const mark = markDay(date, range);
  const holiday = markHoliday(date, holidays);
  // `data-today` is undefined rather than false, because React leaves out an undefined attribute
  // but writes "false" for a false one. Padding days are shown but cannot be picked. The label
  // adds the month, which the cell itself does not show. `getMonth` counts from 0, so 5 March has
  // month 2 and reads "3月5日".
  return (
    <button
      type="button"
      className={styles.day}
      data-mark={mark}
      data-today={isToday || undefined}
      disabled={isPadding}
      aria-label={`${date.getMonth() + 1}月${date.getDate()}日`}
      aria-pressed={mark !== undefined}
      onClick={onPick}
    >
      {isToday ? '今天' : padTwoDigits(date.getDate())}
      {holiday && (
        <span className={styles.holiday} data-kind={holiday}>
          {holiday}
        </span>
      )}
    </button>
  );
}
