export interface DateRange {
  start: Date;
  end: Date;
}

/** A date range while the user chooses its start and then its end. */
interface DateRangeDraft extends DateRange {
  step: 'begin' | 'end';
  /** The minimum of the start. */
  earliestStart: Date;
  /** The length that the user has chosen. It stays the same when the start moves. */
  lengthMs?: number | undefined;
}

const hourMs = 60 * 60 * 1000;

function addHours(date: Date, hours: number): Date {
  return new Date(date.getTime() + hours * hourMs);
}

/** An end that equals the start would be refused. */
export const findEarliestEnd = ({ start }: DateRange) => new Date(start.getTime() + 60_000);

export function newDateRangeDraft({ start, end }: Partial<DateRange>, now: Date): DateRangeDraft {
  const begin = start ?? now;
  return {
    step: 'begin',
    start: begin,
    end: end ?? addHours(begin, 8),
    earliestStart: now < begin ? now : begin,
    lengthMs: start && end && end > start ? end.getTime() - start.getTime() : undefined,
  };
}

/** Applies a turn of the wheel in the current step. If the start passes the end, the end moves with it. */
export function turnDateRange(draft: DateRangeDraft, date: Date): DateRangeDraft {
  if (draft.step === 'end') {
    return { ...draft, end: date, lengthMs: date.getTime() - draft.start.getTime() };
  }
  return { ...draft, start: date, end: date > draft.end ? date : draft.end };
}

/** Proposes a new end: two hours after the start, or the length chosen before. */
export function goToEndStep(draft: DateRangeDraft): DateRangeDraft {
  const { start, lengthMs = 2 * hourMs } = draft;
  return { ...draft, step: 'end', end: new Date(start.getTime() + lengthMs) };
}

export function goToBeginStep(draft: DateRangeDraft): DateRangeDraft {
  return { ...draft, step: 'begin' };
}
