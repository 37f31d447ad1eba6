import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';

/** Of a video, else of a picture; empty without either. */
export function readThumbnail({ choice }: ObjectInfo): string {
  if (choice.case === 'videoInfo') return choice.value.thumbnail;
  return choice.case === 'imageInfo' ? choice.value.thumbnailUrl : '';
}

/** What stands for the picture or video where it is shown small. */
export const previewOf = (info: ObjectInfo): string => readThumbnail(info) || info.url;
