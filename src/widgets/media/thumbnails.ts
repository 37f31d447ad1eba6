import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';

/** Of a video, else of a picture; empty without either. */
export function readThumbnail({ choice }: ObjectInfo): string {
  if (choice.case === 'videoInfo') return choice.value.thumbnail;
  return choice.case === 'imageInfo' ? choice.value.thumbnailUrl : '';
}

/** Width divided by height, of a picture or video; undefined where the backend doesn't know it. */
export function readRatio({ choice }: ObjectInfo): number | undefined {
  if (choice.case !== 'imageInfo' && choice.case !== 'videoInfo') return undefined;
  const { widthPx, heightPx } = choice.value;
  return widthPx > 0 && heightPx > 0 ? widthPx / heightPx : undefined;
}

/** For an `AppImage` in a box of the given shape that cuts off the sides of wider pictures. */
export const readCrop = (info: ObjectInfo, boxRatio: number): number =>
  Math.max(1, (readRatio(info) ?? boxRatio) / boxRatio);

/** What stands for the picture or video where it is shown small. */
export const previewOf = (info: ObjectInfo): string => readThumbnail(info) || info.url;

/** The shape of a cover, as `readRatio` counts: the medium's own, within what looks well on a page. */
export function readCoverRatio(info: ObjectInfo): number {
  const ratio = readThumbnail(info) ? readRatio(info) : undefined;
  if (!ratio || ratio > 17 / 9) return 16 / 9;
  return ratio < 0.6 ? 0.75 : ratio;
}
