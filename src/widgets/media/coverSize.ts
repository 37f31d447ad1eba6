import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';

/** The width of a cover divided by its height: the medium's own, within what looks well on a page. */
export function readCoverRatio({ choice }: ObjectInfo): number {
  const { width, height } = readMediaSize(choice);
  const ratio = width / height;
  if (!(ratio > 0) || ratio > 17 / 9) return 16 / 9;
  return ratio < 0.6 ? 0.75 : ratio;
}

function readMediaSize(choice: ObjectInfo['choice']): { width: number; height: number } {
  const hasPicture =
    (choice.case === 'videoInfo' && choice.value.thumbnail) ||
    (choice.case === 'imageInfo' && choice.value.thumbnailUrl);
  if (!hasPicture) return { width: 0, height: 0 };
  return { width: choice.value.widthPx, height: choice.value.heightPx };
}
