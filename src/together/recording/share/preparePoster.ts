/*
 * Gathers everything that the poster needs, so that drawing it is synchronous and quick enough for
 * video frames. The map is moved to show the whole track and photographed while the other pictures
 * load in parallel. Only then are coordinates converted to screen points, as these depend on the
 * final position of the map. If there is no map picture, track and pets are dropped and the
 * scenery takes their place.
 */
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

/** After this time, the poster is drawn without a complete map. */
const mapTimeoutMs = 8000;

/** Loads all pictures before anything is drawn. */
export async function preparePoster(
  { activity, way, metPets, walker }: ActivityShareArgs,
  map: MapViewController,
): Promise<WorkoutPoster> {
  // The pets' positions are part of the shown area, so a pet beside the track isn't cut off. An
  // exception from the map rejects the whole poster.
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
    // Both lists come from the same pets in the same order, so an index fits both. A pet whose
    // picture failed is skipped without shifting the others.
    const [picture, share = 0] = [pictures[index], pets[index]?.share];
    return picture ? [{ picture, at, share }] : [];
  });

async function takeMapPicture(
  points: readonly Coordinates[],
  map: MapViewController,
): Promise<ImageBitmap | undefined> {
  map.showAll(points, wayMargins, 0);
  // Has to follow the move of the map and precede the picture.
  await map.completions.waitForNext(mapTimeoutMs);
  const picture = await map.takePicture();
  return picture && createImageBitmap(picture);
}

/** Rasterizes the SVG once: drawing it again would slow down each frame of the video. */
async function loadPet(url: string): Promise<ImageBitmap | undefined> {
  const picture = await loadPicture(url);
  if (!picture) return undefined;
  // Twice the drawn height, 144 for 72, keeps the pet sharp at a photo scale of 2. The width
  // follows in proportion. A failure costs this pet, not the poster.
  return createImageBitmap(picture, { resizeHeight: 2 * petHeight }).catch(() => undefined);
}

/** Prefers a size that the app has shown already, since it is cached and available offline. */
const loadFace = async (url: string | undefined) =>
  (url ? await loadPicture(findShownSize(url) ?? url) : undefined) ?? loadPicture(avatarUrl);
