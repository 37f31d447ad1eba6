import { isOnFreeNetwork } from '#/platform/device/connection';
import type { Coordinates } from '#/platform/location/geoPoint';
import { findMapCity, keepCity, listKeptCities, type MapCity } from '#/platform/map/keptCities';
import { showTextToast } from '#/widgets/toast/toasts';
import { openOfflineMapQuestion } from '../../routes';
import {
  DownloadPermission,
  readDownloadPermission,
  saveDownloadPermission,
} from './downloadPermission';

/** The map of the whole country, with fewer details. Used outside of the downloaded cities. */
export const nationwideMap: MapCity = { cityCode: '000', cityName: '全国' };

let question: Promise<boolean> | undefined;

/** With a slow network, the route is used without its maps. */
const maxLookupMs = 3000;

/**
 * Downloads the maps of all cities that a route crosses, since the network is often weak there. On mobile data, asks
 * the user first, once for the whole route, unless `isWanted` returns false by then. Resolves when the download begins,
 * and a toast tells its result. Never throws. Call it before the map shows the start button: the question would cover
 * that button.
 */
export async function keepRouteMaps(
  points: readonly Coordinates[],
  isWanted = () => true,
): Promise<void> {
  const isLate = new Promise<MapCity[]>((resolve) => setTimeout(() => resolve([]), maxLookupMs));
  try {
    const missing = await Promise.race([listCities(points).then(leaveOutKept), isLate]);
    if (missing.length > 0 && isWanted() && (await mayDownload())) void downloadAndTell(missing);
  } catch (error) {
    // The route works without the maps. The next route tries again.
    console.debug('maps of the route not kept:', error);
  }
}

async function downloadAndTell(cities: readonly MapCity[]): Promise<void> {
  try {
    await Promise.all(cities.map(keepCity));
    showTextToast('离线地图下载好了');
  } catch (error) {
    console.debug('maps of the route not kept:', error);
    showTextToast('离线地图没有下载下来，下次使用路线时再试');
  }
}

/**
 * Like `keepRouteMaps`, but resolves after the download, with the codes of all its cities, and rejects when it fails.
 * Resolves with undefined if the user declines it. Calls `onBegin` after the user has answered, or at once if there is no
 * question.
 */
export async function loadRouteMaps(
  points: readonly Coordinates[],
  onBegin = () => {},
): Promise<string[] | undefined> {
  const cities = await listCities(points);
  const missing = await leaveOutKept(cities);
  const isAllowed = missing.length === 0 || (await mayDownload());
  onBegin();
  if (!isAllowed) return undefined;
  await Promise.all(missing.map(keepCity));
  return cities.map(({ cityCode }) => cityCode);
}

async function listCities(points: readonly Coordinates[]): Promise<MapCity[]> {
  if (points.length === 0) return [];
  const found = await Promise.all(findCorners(points).map(findMapCity));
  return [...new Map([nationwideMap, ...found].map((city) => [city.cityCode, city])).values()];
}

async function leaveOutKept(cities: readonly MapCity[]): Promise<MapCity[]> {
  const kept = (await listKeptCities()).map(({ cityCode }) => cityCode);
  return cities.filter(({ cityCode }) => !kept.includes(cityCode));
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
