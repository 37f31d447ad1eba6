/*
 * Keeps downloaded routes in the user's own object store, one sealed row per route, and the
 * pictures they need in the picture cache under a holder name made of user and route. A download
 * fetches the answer, loads the maps, keeps the pictures and writes the row last, so that a stored
 * row has its pictures. Reading goes the other way: rows are unsealed and decoded, and unreadable
 * ones are dropped. Downloads and deletions fire `offlineRoutesChange` once the rows have changed.
 */
import { routeClient } from '#/data/clients';
import type { RouteDetailOB } from '#/data/stores/localDatabase';
import { type LocalDatabase, openUserObjectStore, strict } from '#/data/stores/localDatabase';
import { listKeptCities } from '#/platform/map/keptCities';
import {
  keepPictures,
  releaseAllPictures,
  releasePictures,
} from '#/platform/pictureCache/keptPictures';
import { messageFromProtoJson, messageToProtoJson } from '#/proto/fieldNumberJson';
import { type UserBaseProfile, UserBaseProfileSchema } from '#/proto/gen/peltra/person_pb';
import { type DownloadOfflineRouteResponse, type Route, RouteSchema } from '#/proto/gen/route_pb';
import { getService } from '#/services/locator';
import { Notifier } from '#/services/notifier';
import { UserProfileStore } from '#/services/userProfileStore';
import { loadRouteMaps } from '#/together/location/shared/offlineMaps/keepRouteMaps';
import { decodeTrack } from './track';

/** A downloaded route. */
export interface OfflineRoute {
  route: Route;
  /** Read it with `decodeTrack`. */
  trackJson: Uint8Array;
  /**
   * Undefined if the answer named no creator, which is stored as an empty text.
   */
  creator: UserBaseProfile | undefined;
  contributors: UserBaseProfile[];
}

/** Fires when a route has been downloaded or deleted. */
export const offlineRoutesChange = new Notifier();

/** Read it once before you wait: another user may log in meanwhile. */
const readUserId = () => getService(UserProfileStore).getCurrentUserProfile()?.id ?? '';

/** In the order of the downloads. */
export async function listOfflineRoutes(): Promise<OfflineRoute[]> {
  const database = await openUserObjectStore(readUserId());
  const rows = await database.rows.getAll('routes');
  // `getAll` returns rows in the order of their keys, so the order of the downloads has to be made
  // here. Updating a route gives it a new time and moves it to the end.
  rows.sort((one, other) => one.time - other.time);
  const routes = await Promise.all(rows.map((row) => readRow(database, row)));
  // Drops the rows that `readRow` could not read, so one damaged copy doesn't hide the others.
  return routes.flatMap((route) => route ?? []);
}

/**
 * Undefined both for a route that was not downloaded and for a copy that can't be read.
 */
export async function findOfflineRoute(routeId: string): Promise<OfflineRoute | undefined> {
  const database = await openUserObjectStore(readUserId());
  const row = await database.rows.get('routes', routeId);
  return row && readRow(database, row);
}

/** False if a map that was downloaded with the route has been deleted since then. */
export async function isRouteDownloaded(routeId: string): Promise<boolean> {
  const { rows, unseal } = await openUserObjectStore(readUserId());
  const row = await rows.get('routes', routeId);
  if (!row) return false;
  // The list is missing if the user declined the maps. The empty default makes the check below
  // true, so such a route counts as downloaded.
  const { cityCodes = [] } = await unseal<Content>(placeOf(routeId), row.sealed);
  const kept = (await listKeptCities()).map(({ cityCode }) => cityCode);
  // A route with maps `000` and `330100` is no longer complete when only `000` is kept.
  return cityCodes.every((code) => kept.includes(code));
}

/**
 * Downloads a route or updates the copy. Resolves when everything is stored. A failure keeps the old copy. Resolves
 * with false if the user declined the offline maps. Calls `onBegin` after they have answered.
 */
export async function downloadOfflineRoute(
  routeId: string,
  onBegin?: () => void,
): Promise<boolean> {
  // Must come before the first `await`. Both the holder and the store below use this id, so the
  // download stays with the user who started it.
  const userId = readUserId();
  const answer = await routeClient().callDownloadOfflineRoute({ routeId });
  // Undefined if the user declined the maps. The route is stored all the same, and only the result
  // tells the caller.
  const cityCodes = await loadRouteMaps(decodeTrack(answer.trackJson), onBegin);
  const holder = nameHolder(userId, routeId);
  const pictures = answer.requireCaching?.image ?? [];
  // Comes before the write, so a failure to fetch pictures leaves the old row untouched. The old
  // copy's pictures are still held at this point.
  const takeBack = await keepPictures(holder, pictures);
  try {
    await writeRow(await openUserObjectStore(userId), routeId, answer, cityCodes);
  } catch (error) {
    // Undoes only what this download added; the old row still needs its own pictures.
    await takeBack();
    throw error;
  }
  // The new row has replaced the old one, so pictures that only the old copy used can go now.
  await releasePictures(holder, pictures);
  offlineRoutesChange.fire();
  return cityCodes !== undefined;
}

export async function deleteOfflineRoutes(routeIds: readonly string[]): Promise<void> {
  const userId = readUserId();
  const { rows } = await openUserObjectStore(userId);
  // One transaction for all ids: either all rows are deleted or none.
  const changes = rows.transaction('routes', 'readwrite', strict);
  // `done` settles when the transaction has finished; the single deletions alone don't prove that
  // it was committed.
  await Promise.all([...routeIds.map((id) => changes.store.delete(id)), changes.done]);
  offlineRoutesChange.fire();
  // Comes after the rows are gone, so that no stored route loses its pictures if the deletion
  // fails.
  for (const routeId of routeIds) await releasePictures(nameHolder(userId, routeId));
}

/** For a deleted account. Also removes the pictures of unfinished downloads. */
export const releaseRoutePictures = (userId: string): Promise<void> =>
  releaseAllPictures((holder) => holder.startsWith(nameHolder(userId, '')));

/**
 * The space ends the user id. With an empty route id this gives the prefix `Lin `, which matches
 * `Lin r1` but not `Lin2 r1`.
 */
const nameHolder = (userId: string, routeId: string) => `${userId} ${routeId}`;

/**
 * Writing and reading both build the place here, so `seal` and `unseal` get the same text for a
 * route.
 */
const placeOf = (routeId: string) => `routes\n${routeId}`;

/**
 * The id and the time stay outside the sealed part: rows are looked up by the one and sorted by
 * the other without unsealing.
 */
type Row = { routeId: string; time: number; sealed: Uint8Array };
type Content = Omit<RouteDetailOB, 'routeId' | 'time'>;

async function writeRow(
  { rows, seal }: LocalDatabase,
  routeId: string,
  { route, trackJson, creator, contributors }: DownloadOfflineRouteResponse,
  cityCodes: string[] | undefined,
): Promise<void> {
  // Throwing here makes `downloadOfflineRoute` take back the new pictures and leaves the old row
  // in place.
  if (!route) throw new Error(`no route ${routeId}`);
  const content: Content = {
    routeDetailJson: messageToProtoJson(RouteSchema, route),
    trackJson: new TextDecoder().decode(trackJson),
    creator: creator ? messageToProtoJson(UserBaseProfileSchema, creator) : '',
    routeContributors: contributors.map((one) => messageToProtoJson(UserBaseProfileSchema, one)),
    cityCodes,
  };
  // Must be finished before the transaction opens. IndexedDB commits a transaction that has no
  // pending requests, so waiting for `seal` inside it would end it too early.
  const sealed = await seal(placeOf(routeId), content);
  const changes = rows.transaction('routes', 'readwrite', strict);
  await Promise.all([changes.store.put({ routeId, time: Date.now(), sealed }), changes.done]);
}

/** Treats a damaged copy as missing. */
async function readRow({ unseal }: LocalDatabase, row: Row): Promise<OfflineRoute | undefined> {
  // Covers unsealing as well as decoding, so one bad row resolves to undefined and doesn't reject
  // the whole list.
  try {
    const content = await unseal<Content>(placeOf(row.routeId), row.sealed);
    const route = messageFromProtoJson(RouteSchema, content.routeDetailJson);
    return (
      route && {
        route,
        trackJson: new TextEncoder().encode(content.trackJson),
        creator: readPerson(content.creator),
        contributors: content.routeContributors.flatMap((text) => readPerson(text) ?? []),
      }
    );
  } catch (error) {
    console.debug('downloaded route not readable:', row.routeId, error);
    return undefined;
  }
}

const readPerson = (text: string) => messageFromProtoJson(UserBaseProfileSchema, text);
