import { create } from '@bufbuild/protobuf';
import { type ObjectInfo, ObjectInfoSchema } from '#/proto/gen/peltra/common_pb';
import type { GetProfileV2Response } from '#/proto/gen/peltra/profile_pb';
import coverUrl from './assets/cover.svg';

const cover = create(ObjectInfoSchema, { url: coverUrl });

/** Adds the default picture when there are no photos, and always on the own profile, as a place for the next photo. */
export function listPhotos(
  { imgList }: Pick<GetProfileV2Response, 'imgList'>,
  isOwn: boolean,
): readonly ObjectInfo[] {
  return isOwn || imgList.length === 0 ? [...imgList, cover] : imgList;
}
