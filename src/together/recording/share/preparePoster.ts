import type { Coordinates } from '#/platform/location/geoPoint';
import type { MapViewController } from '#/platform/map/MapViewController';
import avatarUrl from '#/widgets/assets/avatar_placeholder.svg';
import sceneryUrl from '#/widgets/assets/login_logo.svg';
import { DateDisplayFormat, formatDateWithPattern, readTime } from '#/widgets/format/dateTime';
import { findShownSize } from '#/widgets/image/pictureSizes';
import { appIconUrl, loadPicture } from '#/widgets/poster/posterCanvas';
import type { ActivityShareArgs } from '../routes';
import type { MetPet } from '../track/listMetPets';
import { petHeight, type WorkoutPoster, wayMargins } from './drawWorkoutPoster';

/** Without a network, or on a phone that can't draw maps, the figures are worth showing alone. */
const longestWaitMs = 8000;

/** All that the poster needs is there before the first stroke. */
export async function preparePoster(
  { activity, way, metPets, walker }: ActivityShareArgs,
  map: MapViewController,
): Promise<WorkoutPoster> {
  const [land, scenery, logo, face, pictures] = await Promise.all([
    way.length > 0
      ? takeMapPicture([...way.flat(), ...metPets.map(({ position }) => position)], map)
      : undefined,
    loadPicture(sceneryUrl),
    loadPicture(appIconUrl),
    loadFace(walker?.avatarUrl),
    Promise.all(metPets.map(({ picture }) => loadPet(picture))),
  ]);
  const { summary, startTime } = activity;
  const startedAt = readTime(startTime);
  return {
    land,
    way: land ? way.map((stretch) => map.toScreenPoints(stretch)) : [],
    pets: land ? placePets(metPets, pictures, map) : [],
    scenery,
    logo,
    face,
    name: walker?.nickname ?? '',
    date: startedAt ? formatDateWithPattern(startedAt, DateDisplayFormat.long) : '',
    summary,
  };
}

const placePets = (
  pets: readonly MetPet[],
  pictures: readonly (ImageBitmap | undefined)[],
  map: MapViewController,
): WorkoutPoster['pets'] =>
  map.toScreenPoints(pets.map(({ position }) => position)).flatMap((at, index) => {
    const [picture, share = 0] = [pictures[index], pets[index]?.share];
    return picture ? [{ picture, at, share }] : [];
  });

async function takeMapPicture(
  points: readonly Coordinates[],
  map: MapViewController,
): Promise<ImageBitmap | undefined> {
  map.showAll(points, wayMargins, 0);
  await map.completions.waitForNext(longestWaitMs);
  const picture = await map.takePicture();
  return picture && createImageBitmap(picture);
}

/** Painted once: a picture made of lines would hold up every frame of the video. */
async function loadPet(url: string): Promise<ImageBitmap | undefined> {
  const picture = await loadPicture(url);
  if (!picture) return undefined;
  return createImageBitmap(picture, { resizeHeight: 2 * petHeight }).catch(() => undefined);
}

/** The size that the page before has shown is there without a network, too. */
const loadFace = async (url: string | undefined) =>
  (url ? await loadPicture(findShownSize(url) ?? url) : undefined) ?? loadPicture(avatarUrl);
