import { timestampMs } from '@bufbuild/protobuf/wkt';
import { runCachedRequest } from '#/data/cachedRequest';
import { brandClient } from '#/data/clients';
import { AppException } from '#/data/errors';
import { storedMessage } from '#/data/storedMessage';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { newEmptyViewState, wrapAsViewState } from '#/data/viewState';
import {
  type GetSkinDetailResponse,
  GetSkinDetailResponseSchema,
  type SkinPosition,
} from '#/proto/gen/brand_pb';
import { AnswerCache, useAnswerOf } from '#/widgets/viewModel/AnswerCache';

/** By skin id: a brand's pictures for its campaigns and its club. */
export const brandSkins = new AnswerCache(loadSkin);

/** The skin's picture for one position of a card or page; undefined without a skin or after its end. */
export function useBrandSkinImage(skinId: string, position: SkinPosition): string | undefined {
  return findSkinImage(useAnswerOf(brandSkins, skinId), position, Date.now());
}

export function findSkinImage(
  skin: GetSkinDetailResponse | undefined,
  position: SkinPosition,
  now: number,
): string | undefined {
  if (!skin || isSkinOver(skin, now)) return undefined;
  return skin.skinDetail?.resources.find((resource) => resource.position === position)?.url;
}

/** A skin without an end counts as over. */
function isSkinOver({ skinDetail }: GetSkinDetailResponse, now: number): boolean {
  const end = skinDetail?.expirationTime;
  return !end || timestampMs(end) < now;
}

async function loadSkin(skinId: string): Promise<GetSkinDetailResponse> {
  const { box } = userKeyValueCache;
  const stored = storedMessage(GetSkinDetailResponseSchema, box, `skin_details:${skinId}`);
  const { data, message = '' } = await runCachedRequest<GetSkinDetailResponse>({
    policy: 'cacheFirst',
    fetcher: () => wrapAsViewState(brandClient().callGetSkinDetail({ skinId })),
    reader: async () => {
      const skin = await stored.reader();
      return skin.data && isSkinOver(skin.data, Date.now()) ? newEmptyViewState() : skin;
    },
    writer: stored.writer,
  });
  if (!data) throw new AppException(message);
  return data;
}
