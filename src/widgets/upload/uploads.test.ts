/*
 * Checks the seconds reported for a video, the reordering of attachments, and the release of local
 * files. The list tests run synchronously and start from entries with object ids, which count as
 * uploaded.
 */
import { expect, it } from 'vitest';
import { addLocalFile, hasLocalFile } from '#/platform/media/localFiles';
import { getMediaDisplaySource, newMediaItem } from '#/platform/media/mediaItem';
import { MediaUploadListModel } from './MediaUploadListModel';
import { countPostSeconds } from './uploadMedia';

// 0.4 would give -1 and is raised to 0; 45.9 would give 44 and is capped at 30.
it.each([
  [0.4, 0],
  [12.3, 11],
  [30.5, 29],
  [31, 30],
  [45.9, 30],
])('a video of %d seconds counts as %i', (duration, seconds) => {
  expect(countPostSeconds(duration)).toBe(seconds);
});

function listOf(...names: string[]): MediaUploadListModel {
  return new MediaUploadListModel(
    'post',
    names.map((objectId) => ({ item: newMediaItem('image', { remoteUrl: objectId }), objectId })),
  );
}

// The target counts the moved entry too: taking "a" out of "abcd" shifts gap 3 to index 2 of
// "bcd", giving "bcad".
it.each([
  [0, 3, 'bcad'],
  [2, 0, 'cabd'],
  [1, 4, 'acdb'],
])('moves the entry at %i to the gap at %i', (from, to, order) => {
  const list = listOf('a', 'b', 'c', 'd');
  list.moveUploadEntry(from, to);
  expect(list.entries.map(({ objectId }) => objectId).join('')).toBe(order);
});

it('keeps a picked file once, and releases it with its entry', () => {
  const file = new File(['sound'], 'song.mp3', { lastModified: 1 });
  const [first = '', second = ''] = [addLocalFile(file), addLocalFile(file)];
  const item = newMediaItem('audio', { localUri: first, remoteUrl: 'https://objects/song' });
  const list = listOf('a');
  // Both URLs stand for one file, so the second item adds no entry and its URL is released at
  // once.
  list.addPickedMedia([item, newMediaItem('audio', { localUri: second })]);
  expect(list.entries).toHaveLength(2);
  expect(hasLocalFile(second)).toBe(false);
  expect(getMediaDisplaySource(item)).toBe(first);

  list.dispose();
  expect(getMediaDisplaySource(item)).toBe('https://objects/song');
});
