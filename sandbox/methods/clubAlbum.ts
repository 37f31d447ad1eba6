/*
 * Serves the photo album of a club. Reading takes the club id from the request, while adding and
 * removing act through `actorFor(call)` and leave the changes to the rules module.
 */
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { implement } from '../rpc.ts';
import { addPhotos, removePhotos } from '../rules/clubs.ts';
import { describePicture } from './campaigns.ts';
import { actorFor, findClub } from './clubs.ts';
import { pageOf } from './paging.ts';
import { findOwnUpload } from './profiles.ts';

export const clubAlbumMethods = implement(PeltraService, {
  getClubAlbum({ clubId, pagination }, call) {
    findClub(clubId, call);
    const photos = call.database.clubPhotos.filter((photo) => photo.clubId === clubId);
    // The negated time puts the photos added last on the first page.
    const { page, nextCursor } = pageOf(photos, pagination, ({ addedAt }) => [-addedAt]);
    return {
      elements: page.map((photo) => ({ object: describePicture(photo, call) })),
      total: photos.length,
      nextCursor,
    };
  },

  /** Adds photos. It never removes any. */
  updateClubAlbum({ elements }, call) {
    // All ids are resolved before `addPhotos` runs, so an upload that can't be found stops the
    // request before any photo is added.
    const photos = elements.map(({ objectId }) => findOwnUpload(objectId, call));
    addPhotos(call.database, actorFor(call), photos, Date.now());
    return {};
  },

  deleteClubAlbumElement({ objectIds }, call) {
    removePhotos(call.database, actorFor(call), objectIds);
    return {};
  },
});
