/*
 * Turns one day of a forecast into display texts, with a fallback for each missing part.
 */
import type { WeatherDaily } from '#/proto/gen/route_pb';
import { isValidDate } from '#/widgets/format/dateTime';
import { noValue } from '#/widgets/format/numbers';

/** Formats the forecast of a day. Missing values are empty, and a missing weekday is "--". */
export function describeDay({ date, skycon, temperature }: WeatherDaily) {
  const degrees = Number.parseFloat(temperature?.avg ?? '');
  return {
    ...describeDate(date),
    sky: skycon?.desc ?? '',
    temperature: Number.isFinite(degrees) ? `${Math.round(degrees)}℃` : '',
  };
}

function describeDate(date: WeatherDaily['date']) {
  // Without a date, the NaN year makes the Date invalid, which leads to the fallback below.
  const { year = Number.NaN, month = 0, day = 0 } = date ?? {};
  // Date counts months from 0, so June is passed as 5.
  const time = new Date(year, month - 1, day);
  if (!isValidDate(time)) return { weekday: noValue, date: '' };
  // getDay() returns 0 for Sunday, hence 日 comes first.
  return { weekday: `周${'日一二三四五六'[time.getDay()]}`, date: `${month}月${day}日` };
}
