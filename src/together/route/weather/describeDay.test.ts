/*
 * Checks the texts of describeDay for rounding, missing values and dates that can't be
 * represented.
 */
import { create } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import { WeatherDailySchema } from '#/proto/gen/route_pb';
import { describeDay } from './describeDay';

// Rounding -0.4 gives negative zero, which a template string prints as "0", without a sign.
it.each([
  ['26.4', '26℃'],
  ['-0.4', '0℃'],
  ['', ''],
])('formats a Monday with "%s" degrees', (avg, temperature) => {
  const date = { year: 2024, month: 6, day: 3 };
  const day = create(WeatherDailySchema, { date, temperature: { avg }, skycon: { desc: '晴' } });
  expect(describeDay(day)).toEqual({ weekday: '周一', date: '6月3日', sky: '晴', temperature });
});

// The year 999999 lies beyond the range of Date, so it fails like a missing date.
it.each([{}, { date: { year: 999_999, month: 6, day: 3 } }])(
  'shows no weekday for %j',
  (weather) => {
    const day = describeDay(create(WeatherDailySchema, weather));
    expect(day).toMatchObject({ weekday: '--', date: '' });
  },
);
