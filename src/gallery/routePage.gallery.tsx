/*
 * Shows PhotoRow with fewer photos than columns, with more, and scrolling.
 */
import { create } from '@bufbuild/protobuf';
import { ObjectInfoSchema } from '#/proto/gen/peltra/common_pb';
import { PhotoRow } from '#/together/route/shared/PhotoRow';
import { pictures } from './samples';

/**
 * The photos share one url, so the index serves as id to tell them apart: a count of 3 gives "0",
 * "1" and "2".
 */
const listPhotos = (count: number) =>
  Array.from({ length: count }, (_, index) =>
    create(ObjectInfoSchema, { id: String(index), url: pictures.wide }),
  );

export const examples = {
  'PhotoRow: one of three': <PhotoRow photos={listPhotos(1)} columns={3} />,
  'PhotoRow: six in four columns': <PhotoRow photos={listPhotos(6)} columns={4} />,
  'PhotoRow: five that scroll': <PhotoRow photos={listPhotos(5)} columns={3} scrolls />,
};
