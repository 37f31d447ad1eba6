export interface Holiday {
  year: number;
  month: number;
  day: number;
  name: string;
  /** False for a weekend day on which people work to make up for a long holiday. */
  isOffDay: boolean;
}

const lunarCalendar = new Intl.DateTimeFormat('en-u-ca-chinese', {
  month: 'numeric',
  day: 'numeric',
  timeZone: 'UTC',
});

/** Month and day, the first free day relative to it, and the number of free days. */
const solarHolidays = [
  ['1/1', '元旦', 0, 1],
  ['4/5', '清明节', -1, 3],
  ['5/1', '劳动节', 0, 5],
  ['10/1', '国庆节', 0, 7],
] as const;
const lunarHolidays = [
  ['1/1', '春节', -1, 8],
  ['5/5', '端午节', 0, 1],
  ['8/15', '中秋节', 0, 1],
] as const;

/** In days. From this length on, people work on a weekend day before and after the holiday. */
const longHoliday = 5;

/** All free days of a year, and the weekend days on which people work. */
export function holidaysOf(year: number): Holiday[] {
  const holidays = new Map<number, Holiday>();
  const worked: { date: Date; step: number; name: string }[] = [];
  const mark = (date: Date, name: string, isOffDay: boolean) => {
    const [year, month, day] = [date.getUTCFullYear(), date.getUTCMonth() + 1, date.getUTCDate()];
    if (!holidays.has(date.getTime())) {
      holidays.set(date.getTime(), { year, month, day, name, isOffDay });
    }
  };

  for (
    let date = new Date(Date.UTC(year, 0, 1));
    date.getUTCFullYear() === year;
    date = addDays(date, 1)
  ) {
    const solarDay = `${date.getUTCMonth() + 1}/${date.getUTCDate()}`;
    const lunarDay = lunarCalendar.format(date);
    const started = [
      ...solarHolidays.filter(([day]) => day === solarDay),
      ...lunarHolidays.filter(([day]) => day === lunarDay),
    ];
    for (const [, name, first, length] of started) {
      for (let offset = first; offset < first + length; offset++) {
        mark(addDays(date, offset), name, true);
      }
      if (length < longHoliday) continue;
      worked.push({ date: addDays(date, first - 1), step: -1, name });
      worked.push({ date: addDays(date, first + length), step: 1, name });
    }
  }
  for (const { date, step, name } of worked) {
    let day = date;
    while (!isWeekend(day) || holidays.has(day.getTime())) day = addDays(day, step);
    mark(day, name, false);
  }
  return [...holidays.values()];
}

const isWeekend = (date: Date) => date.getUTCDay() % 6 === 0;

const addDays = (date: Date, count: number) => new Date(date.getTime() + count * 86_400_000);
