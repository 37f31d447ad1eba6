/*
 * Answers with the current weather at the caller's position, taken from the sandbox's own weather
 * and not from a real service.
 */
import { WeatherService } from '#/proto/gen/weather_pb';
import { ApiError } from '../call.ts';
import { implement } from '../rpc.ts';
import { describeUltraviolet, findDayWeather, findDegrees } from '../world/weather.ts';
import { toPosition } from './routes.ts';

export const weatherMethods = implement(WeatherService, {
  getLiveWeatherByLocation({ locationWgs84 }) {
    // Without a usable position there is no place to find weather for, so the request is refused.
    const at = toPosition(locationWgs84);
    if (!at) throw new ApiError(400, 'POSITION_MISSING', '不知道你在哪里，没法查天气');
    // The day's weather and the temperature use the same moment, so they can't fall on different
    // days around midnight.
    const now = Date.now();
    const weather = findDayWeather(at, now);
    return {
      liveWeather: {
        temperature: findDegrees(weather, now),
        skyCond: { phenomenon: weather.phenomenon, desc: weather.sky },
        ultraviolet: {
          index: weather.ultraviolet,
          desc: describeUltraviolet(weather.ultraviolet),
        },
      },
    };
  },
});
