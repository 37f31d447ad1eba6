import type { WeatherDaily } from '#/proto/gen/route_pb';

/** A day's forecast in words; what it doesn't say is empty. */
export function describeDay({ date, skycon, temperature }: WeatherDaily) {
  const { year = 0, month = 0, day = 0 } = date ?? {};
  const weekday = '日一二三四五六'[new Date(year, month - 1, day).getDay()];
  const degrees = Number.parseFloat(temperature?.avg ?? '');
  return {
    weekday: `周${weekday}`,
    date: `${month}月${day}日`,
    sky: skycon?.desc ?? '',
    temperature: Number.isNaN(degrees) ? '' : `${Math.round(degrees)}℃`,
  };
}
