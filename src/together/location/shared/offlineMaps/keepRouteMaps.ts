import { isOnFreeNetwork } from '#/platform/device/connection';
import type { Coordinates } from '#/platform/location/geoPoint';
import { findMapCity, keepCity, listKeptCities, type MapCity } from '#/platform/map/keptCities';
import { openOfflineMapQuestion } from '../../routes';
import {
  DownloadPermission,
  readDownloadPermission,
  saveDownloadPermission,
} from './downloadPermission';

/** What the phone shows of the country where no city of its own lies. */
export const nationwideMap: MapCity = { cityCode: '000', cityName: '全国' };

let question: Promise<boolean> | undefined;

/**
 * Routes are walked where the network is weak: loads the maps of all cities that the route crosses. On
 * mobile data the person is asked first, once for the whole route.
 */
export async function keepRouteMaps(points: readonly Coordinates[]): Promise<void> {
  try {
    await loadRouteMaps(points);
  } catch (error) {
    // The route can be walked all the same, and the next one that is taken up tries again.
    console.debug('maps of the route not kept:', error);
  }
}

/**
 * The same for who must know how it ends: false when the person wants no maps. `onBegin` runs when there is
 * nothing more to ask them.
 */
export async function loadRouteMaps(
  points: readonly Coordinates[],
  onBegin = () => {},
): Promise<boolean> {
  const missing = await listMissing(points);
  const isAllowed = missing.length === 0 || (await mayDownload());
  onBegin();
  if (isAllowed) await Promise.all(missing.map(keepCity));
  return isAllowed;
}

async function listMissing(points: readonly Coordinates[]): Promise<MapCity[]> {
  if (points.length === 0) return [];
  const found = await Promise.all(findCorners(points).map(findMapCity));
  const cities = new Map([nationwideMap, ...found].map((city) => [city.cityCode, city]));
  for (const { cityCode } of await listKeptCities()) cities.delete(cityCode);
  return [...cities.values()];
}

export function findCorners(points: readonly Coordinates[]): Coordinates[] {
  let [south, north, west, east] = [90, -90, 180, -180];
  for (const { latitude, longitude } of points) {
    south = Math.min(south, latitude);
    north = Math.max(north, latitude);
    west = Math.min(west, longitude);
    east = Math.max(east, longitude);
  }
  return [south, north].flatMap((latitude) =>
    [west, east].map((longitude) => ({ latitude, longitude })),
  );
}

async function mayDownload(): Promise<boolean> {
  if (isOnFreeNetwork()) return true;
  if ((await readDownloadPermission()) === DownloadPermission.always) return true;
  question ??= askPerson().finally(() => {
    question = undefined;
  });
  return question;
}

async function askPerson(): Promise<boolean> {
  const permission = (await openOfflineMapQuestion()) ?? DownloadPermission.none;
  await saveDownloadPermission(permission);
  return permission !== DownloadPermission.none;
}
