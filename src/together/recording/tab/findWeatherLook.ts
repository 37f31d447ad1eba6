/*
 * Maps a weather phenomenon and an hour to one of seven looks, first as if by day, then reduced to
 * two looks for the night.
 */
import { Phenomenon } from '#/proto/gen/weather_pb';

export type WeatherLook =
  | 'sunny'
  | 'partly_cloudy'
  | 'cloudy'
  | 'light_rain'
  | 'heavy_rain'
  | 'night_sunny'
  | 'night_cloudy';

const dayLooks: Partial<Record<Phenomenon, WeatherLook>> = {
  [Phenomenon.PARTLY_CLOUDY]: 'partly_cloudy',
  [Phenomenon.MODERATE_HAZE]: 'partly_cloudy',
  [Phenomenon.HEAVY_HAZE]: 'partly_cloudy',
  [Phenomenon.CLOUDY]: 'cloudy',
  [Phenomenon.LIGHT_HAZE]: 'cloudy',
  [Phenomenon.LIGHT_RAIN]: 'light_rain',
  [Phenomenon.MODERATE_RAIN]: 'light_rain',
  [Phenomenon.HEAVY_RAIN]: 'heavy_rain',
  [Phenomenon.STORM_RAIN]: 'heavy_rain',
};

const firstHourOfDay = 8;
/**
 * Both limits belong to the day: 18 still gives a day look, 19 a night one.
 */
const lastHourOfDay = 18;

/** Chooses the picture of the sky. A clear sky if the weather is unknown. */
export function findWeatherLook(phenomenon: Phenomenon, hour: number): WeatherLook {
  const look = dayLooks[phenomenon] ?? 'sunny';
  if (hour >= firstHourOfDay && hour <= lastHourOfDay) return look;
  // Rain has no night look, so HEAVY_RAIN at 22 gives 'night_sunny'.
  return look === 'cloudy' || look === 'partly_cloudy' ? 'night_cloudy' : 'night_sunny';
}
