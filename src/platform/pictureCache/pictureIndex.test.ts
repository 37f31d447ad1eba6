import sqlite3InitModule from '@sqlite.org/sqlite-wasm';
import { expect, it } from 'vitest';
import { PictureIndex } from './pictureIndex';

it('removes the least recently used pictures, and no more than needed', async () => {
  const { oo1 } = await sqlite3InitModule();
  const index = new PictureIndex(new oo1.DB(':memory:'));
  for (const [day, name] of ['face', 'cover', 'banner', 'badge'].entries()) {
    index.add(name, 100, day);
  }
  index.markUsed('face', 10);

  expect(index.shrinkTo(400)).toEqual([]);
  expect(index.shrinkTo(299).sort()).toEqual(['banner', 'cover']);
  expect(index.shrinkTo(299)).toEqual([]);
  expect(index.has('face', 100)).toBe(true);
  expect(index.has('cover', 100)).toBe(false);

  expect(index.has('face', 60)).toBe(false);
  index.add('face', 120, 11);
  expect(index.has('face', 120)).toBe(true);
});
