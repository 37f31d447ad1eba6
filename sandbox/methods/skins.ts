/*
 * Describes a skin with its period of validity and one picture for each position in the app where
 * it shows. The picture links are put together from the kind of picture and the scene of the skin.
 */
import { BrandService, SkinCategory, SkinPosition } from '#/proto/gen/brand_pb';
import { ApiError } from '../call.ts';
import { implement } from '../rpc.ts';
import { toTimestamp } from '../world/time.ts';

/**
 * Two positions share the kind 'skin' and so get the same link. A position without an entry here
 * is not sent to the app.
 */
const pictureKinds = [
  [SkinPosition.POST_HEADER, 'skin'],
  [SkinPosition.POST_BTN_BACKGROUND, 'skin'],
  [SkinPosition.POST_DETAIL_HEADER, 'skinwide'],
  [SkinPosition.SEARCH_BACKGROUND, 'skincard'],
  [SkinPosition.SEARCH_PROMOTION, 'banner'],
] as const;

export const skinMethods = implement(BrandService, {
  getSkinDetail({ skinId, postId }, { database, link }) {
    // A skinId in the request wins over the skin of the post.
    const skin = database.skins.get(skinId || (database.posts.get(postId)?.skinId ?? ''));
    if (!skin) throw new ApiError(404, 'SKIN_NOT_FOUND', '没有找到这个皮肤');
    return {
      skinDetail: {
        id: skin.id,
        category: SkinCategory.POST,
        effectiveTime: toTimestamp(skin.startsAt),
        expirationTime: toTimestamp(skin.endsAt),
        resources: pictureKinds.map(([position, kind]) => {
          const url = link(`/pictures/${kind}/${skin.scene}.svg`);
          return { position, url, urls: [url] };
        }),
      },
    };
  },
});
