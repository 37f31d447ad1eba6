export interface DateRange {
  start: Date;
  end: Date;
}

/** A span of time of which one end is being chosen. */
interface DateRangeDraft extends DateRange {
  step: 'begin' | 'end';
  /** The earliest start to choose. */
  earliestStart: Date;
  /** The length that somebody has chosen: it stays when the start moves. */
  lengthMs?: number | undefined;
}

const hourMs = 60 * 60 * 1000;

function addHours(date: Date, hours: number): Date {
  return new Date(date.getTime() + hours * hourMs);
}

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

/** The wheel of the current step was turned. A start past the end takes the end along. */
export function turnDateRange(draft: DateRangeDraft, date: Date): DateRangeDraft {
  if (draft.step === 'end') {
    return { ...draft, end: date, lengthMs: date.getTime() - draft.start.getTime() };
  }
  return { ...draft, start: date, end: date > draft.end ? date : draft.end };
}

/** The end is always proposed anew: two hours after the start, unless another length was chosen. */
export function goToEndStep(draft: DateRangeDraft): DateRangeDraft {
  const { start, lengthMs = 2 * hourMs } = draft;
  return { ...draft, step: 'end', end: new Date(start.getTime() + lengthMs) };
}

export function goToBeginStep(draft: DateRangeDraft): DateRangeDraft {
  return { ...draft, step: 'begin' };
}
