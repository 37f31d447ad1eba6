/*
 * Checks the recent list through the real cache, with an IndexedDB in memory. That import installs
 * its globals, so it stands before the modules that need them. The stored key is removed before
 * each test.
 */
import 'fake-indexeddb/auto';
import { beforeEach, expect, it, vi } from 'vitest';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { emojis } from './emojis';
import { addRecentEmoji, loadRecentEmojis } from './recentEmojis';

beforeEach(async () => {
  userKeyValueCache.openKeyValueBox('user 1');
  await userKeyValueCache.removeKeyValue('recent_emojis');
});

/**
 * Starts all writes without waiting between them, so the expected order depends on
 * `addRecentEmoji` running them one at a time.
 */
async function use(text: string) {
  await Promise.all(text.split(' ').map(addRecentEmoji));
}

// The second call makes eight different emoji, four old and four new, so the oldest, 🌹, drops out.
it('keeps the last seven without duplicates, newest first', async () => {
  await use('👍 🌹 😷 🎂 👍');
  expect(await loadRecentEmojis()).toEqual(['👍', '🎂', '😷', '🌹']);
  await use('🐶 🐛 👴 💯');
  expect(await loadRecentEmojis()).toEqual(['💯', '👴', '🐛', '🐶', '👍', '🎂', '😷']);
});

it('writes nothing when the emoji is already the first', async () => {
  await use('👍');
  const write = vi.spyOn(userKeyValueCache, 'putKeyValue');
  await use('👍');
  expect(write).not.toHaveBeenCalled();
  write.mockRestore();
});

it('stores all code points as nested JSON text', async () => {
  const woman = emojis.find((emoji) => emoji.startsWith('🙋')) ?? '';
  await addRecentEmoji(woman);
  const stored = JSON.parse(await userKeyValueCache.readKeyValueString('recent_emojis'));
  expect(stored).toEqual([{ name: woman, code_point: '[128587,8205,9792,65039]' }]);
  expect(await loadRecentEmojis()).toEqual([woman]);
});

// The later cases are valid JSON and fail afterwards: `{}` has no `map`, and -1 is no code point.
it.each(['no JSON', '[1]', '{}', '[{"name":"👍","code_point":"[-1]"}]'])(
  'starts with an empty list when the store holds %s',
  async (stored) => {
    await userKeyValueCache.putKeyValue('recent_emojis', stored);
    expect(await loadRecentEmojis()).toEqual([]);
    await use('👍');
    expect(await loadRecentEmojis()).toEqual(['👍']);
  },
);
