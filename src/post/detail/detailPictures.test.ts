/*
 * Checks which media are listed below the cover of a post, and with what thumbnail, ratio and
 * type.
 */
import { create, type MessageInitShape } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import { ObjectInfoSchema } from '#/proto/gen/peltra/common_pb';
import { listDetailPictures } from './detailPictures';

const picture = (id: string, value: object): MessageInitShape<typeof ObjectInfoSchema> => ({
  id,
  choice: { case: 'imageInfo', value },
});

// The first entry goes for its position, 'broken' and 'nothing' for want of a thumbnail. The
// lake's 400 by 300 gives 4 / 3; the clip has no size, so its ratio is undefined, yet it stays.
it('lists the media after the cover, without those that have no thumbnail', () => {
  const media = [
    picture('cover', { thumbnailUrl: 'cover.jpg' }),
    picture('broken', { widthPx: 400, heightPx: 300 }),
    picture('lake', { thumbnailUrl: 'lake.jpg', widthPx: 400, heightPx: 300 }),
    { id: 'clip', choice: { case: 'videoInfo' as const, value: { thumbnail: 'clip.jpg' } } },
    { id: 'nothing' },
  ].map((info) => create(ObjectInfoSchema, info));
  const shown = listDetailPictures(media).map(({ id, thumbnail, ratio, item }) => [
    id,
    thumbnail,
    ratio,
    item.type,
  ]);
  expect(shown).toEqual([
    ['lake', 'lake.jpg', 4 / 3, 'image'],
    ['clip', 'clip.jpg', undefined, 'video'],
  ]);
});
