import type { Coordinates } from '#/platform/location/geoPoint';
import type { MapViewController } from '#/platform/map/MapViewController';
import avatarUrl from '#/widgets/assets/avatar_placeholder.svg';
import sceneryUrl from '#/widgets/assets/login_logo.svg';
import { DateDisplayFormat, formatDateWithPattern, readTime } from '#/widgets/format/dateTime';
import { appIconUrl, loadPicture } from '#/widgets/poster/posterCanvas';
import type { ActivityShareArgs } from '../routes';
import { waitForLand } from '../track/waitForLand';
import { type WorkoutPoster, wayMargins } from './drawWorkoutPoster';

/** Without a network, or on a phone that can't draw maps, the figures are worth showing alone. */
const longestWaitMs = 8000;

/** All that the poster needs is there before the first stroke. */
export async function preparePoster(
  { activity, way, walker }: ActivityShareArgs,
  map: MapViewController,
): Promise<WorkoutPoster> {
  const [land, scenery, logo, face] = await Promise.all([
    way.length > 0 ? takeMapPicture(way.flat(), map) : undefined,
    loadPicture(sceneryUrl),
    loadPicture(appIconUrl),
    loadFace(walker?.avatarUrl),
  ]);
  const { summary, startTime } = activity;
  const startedAt = readTime(startTime);
  return {
    land,
    way: land ? way.map((stretch) => map.toScreenPoints(stretch)) : [],
    scenery,
    logo,
    face,
    name: walker?.nickname ?? '',
    date: startedAt ? formatDateWithPattern(startedAt, DateDisplayFormat.long) : '',
    summary,
  };
}

async function takeMapPicture(
  points: readonly Coordinates[],
  map: MapViewController,
): Promise<ImageBitmap | undefined> {
  map.showAll(points, wayMargins, 0);
  await waitForLand(map, longestWaitMs);
  const picture = await map.takePicture();
  return picture && createImageBitmap(picture);
}

const loadFace = async (url: string | undefined) =>
  (url ? await loadPicture(url) : undefined) ?? loadPicture(avatarUrl);
