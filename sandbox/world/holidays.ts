export interface Holiday {
  year: number;
  month: number;
  day: number;
  name: string;
}

const lunarCalendar = new Intl.DateTimeFormat('en-u-ca-chinese', {
  month: 'numeric',
  day: 'numeric',
  timeZone: 'UTC',
});

/** Month and day, the first day of the holiday counted from it, and how many days it lasts. */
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

/** The days off of a year, by the calendar; the yearly shuffling of working days is left out. */
export function holidaysOf(year: number): Holiday[] {
  const holidays = new Map<string, Holiday>();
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
        const off = addDays(date, offset);
        const [offYear, month, day] = [
          off.getUTCFullYear(),
          off.getUTCMonth() + 1,
          off.getUTCDate(),
        ];
        const key = `${offYear}/${month}/${day}`;
        if (!holidays.has(key)) holidays.set(key, { year: offYear, month, day, name });
      }
    }
  }
  return [...holidays.values()];
}

const addDays = (date: Date, count: number) => new Date(date.getTime() + count * 86_400_000);
