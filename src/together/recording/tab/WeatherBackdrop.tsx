/*
 * Asks for the live weather as soon as a position is known, and shows a matching icon. The answer
 * is kept as a phenomenon, which findWeatherLook combines with the current hour. The resulting
 * look picks the icon and is also set as data-look on the element. Until an answer comes, the
 * phenomenon is UNSPECIFIED.
 */
import {
  Cloud,
  CloudMoon,
  CloudRain,
  CloudRainWind,
  CloudSun,
  type LucideIcon,
  Moon,
  Sun,
} from 'lucide-react';
import { useEffect, useState, useSyncExternalStore } from 'react';
import { weatherClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import { toWgs84Message } from '#/platform/location/datum';
import { isEmptyTrackPoint } from '#/platform/location/trackPoint';
import { Phenomenon } from '#/proto/gen/weather_pb';
import type { TogetherPlayViewModel } from '../recorder/TogetherPlayViewModel';
import { findWeatherLook, type WeatherLook } from './findWeatherLook';
import styles from './weatherBackdrop.module.css';

const icons: Record<WeatherLook, LucideIcon> = {
  sunny: Sun,
  partly_cloudy: CloudSun,
  cloudy: Cloud,
  light_rain: CloudRain,
  heavy_rain: CloudRainWind,
  night_sunny: Moon,
  night_cloudy: CloudMoon,
};

/** The sky above the map, by the weather at the start of the workout. */
export function WeatherBackdrop({ play }: { play: TogetherPlayViewModel }) {
  const phenomenon = usePhenomenon(play);
  const look = findWeatherLook(phenomenon, new Date().getHours());
  const Icon = icons[look];
  return (
    <div className={styles.sky} data-look={look}>
      <Icon size={24} aria-hidden />
    </div>
  );
}

function usePhenomenon({ position }: TogetherPlayViewModel): Phenomenon {
  const [phenomenon, setPhenomenon] = useState(Phenomenon.UNSPECIFIED);
  // The snapshot is a boolean, so new positions cause no new render and no new request. Only the
  // change between an empty and a real position does.
  const hasPosition = useSyncExternalStore(
    position.subscribe,
    () => !isEmptyTrackPoint(position.getValue()),
  );
  useEffect(() => {
    if (!hasPosition) return;
    let isShown = true;
    const locationWgs84 = toWgs84Message(position.getValue());
    wrapAsViewState(weatherClient().callGetLiveWeatherByLocation({ locationWgs84 })).then(
      ({ data }) => {
        const found = data?.liveWeather?.skyCond?.phenomenon;
        // An answer without a phenomenon keeps the earlier value. isShown turns false in the
        // cleanup, so a late answer cannot set the state after that.
        if (isShown && found) setPhenomenon(found);
      },
    );
    return () => {
      isShown = false;
    };
  }, [position, hasPosition]);
  return phenomenon;
}
