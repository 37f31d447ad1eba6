import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import { readRatio, readThumbnail } from '../campaign/thumbnails';

/** The width of a cover divided by its height: the medium's own, within what looks well on a page. */
export function readCoverRatio(info: ObjectInfo): number {
  const ratio = readThumbnail(info) ? readRatio(info) : undefined;
  if (!ratio || ratio > 17 / 9) return 16 / 9;
  return ratio < 0.6 ? 0.75 : ratio;
}
