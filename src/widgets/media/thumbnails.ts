import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';

/** The thumbnail's address of a video or picture; empty if there is none. */
export function readThumbnail({ choice }: ObjectInfo): string {
  if (choice.case === 'videoInfo') return choice.value.thumbnail;
  return choice.case === 'imageInfo' ? choice.value.thumbnailUrl : '';
}

/** Width divided by height; undefined if the backend doesn't know them. */
export function readRatio({ choice }: ObjectInfo): number | undefined {
  if (choice.case !== 'imageInfo' && choice.case !== 'videoInfo') return undefined;
  const { widthPx, heightPx } = choice.value;
  return widthPx > 0 && heightPx > 0 ? widthPx / heightPx : undefined;
}

/** The `crop` of an `AppImage` whose box has the given ratio and cuts off the sides of wider pictures. */
export const readCrop = (info: ObjectInfo, boxRatio: number): number =>
  Math.max(1, (readRatio(info) ?? boxRatio) / boxRatio);

/** The address of the small picture: the thumbnail if there is one. */
export const previewOf = (info: ObjectInfo): string => readThumbnail(info) || info.url;

/** Width divided by height of a cover: the picture's own ratio, limited to a range that fits on a page. */
export function readCoverRatio(info: ObjectInfo): number {
  const ratio = readThumbnail(info) ? readRatio(info) : undefined;
  if (!ratio || ratio > 17 / 9) return 16 / 9;
  return ratio < 0.6 ? 0.75 : ratio;
}
