/*
 * Pins down when the cache sends a new request and which answers it stores. The request functions
 * are stubs, so the tests can count calls and control failures and arrival order.
 */
import { expect, it, vi } from 'vitest';
import { AnswerCache } from './AnswerCache';

it('sends one request for several callers with the same id', async () => {
  const ask = vi.fn(async (id: string) => `answer for ${id}`);
  const cache = new AnswerCache(ask);
  const answers = await Promise.all([cache.get('a'), cache.get('a'), cache.get('b')]);
  expect(answers).toEqual(['answer for a', 'answer for a', 'answer for b']);
  await cache.get('a');
  // The settled promise for "a" stays in the cache, so the later call reuses it.
  expect(ask).toHaveBeenCalledTimes(2);
});

it('asks again after a failure or a refresh, and keeps the old answer until then', async () => {
  const ask = vi.fn<() => Promise<number>>().mockRejectedValueOnce(new Error('unreachable'));
  ask.mockResolvedValueOnce(1).mockResolvedValueOnce(2);
  const cache = new AnswerCache(ask);
  expect(await cache.get('a')).toBeUndefined();
  expect(await cache.get('a')).toBe(1);
  cache.refresh();
  // `refresh` drops the promises but not the answers, so 1 stays readable until 2 arrives.
  expect(cache.peek('a')).toBe(1);
  expect(await cache.get('a')).toBe(2);
});

it('drops an answer that arrives after `clear`', async () => {
  const cache = new AnswerCache(async () => 'for the last person');
  const late = cache.get('a');
  cache.clear();
  await late;
  expect(cache.peek('a')).toBeUndefined();
});

it('asks again for a forgotten id only, and ignores its older answer', async () => {
  const answers: ((answer: string) => void)[] = [];
  const ask = vi.fn(() => new Promise<string>((resolve) => answers.push(resolve)));
  const cache = new AnswerCache(ask);
  void cache.get('other');
  const before = cache.get('changed');
  cache.forget('changed');
  void cache.get('other');
  const after = cache.get('changed');
  // "other" was asked once and "changed" twice, since `forget` keeps the promises of other ids.
  expect(ask).toHaveBeenCalledTimes(3);

  // Index 2 is the second request for "changed" and index 1 the first. The older one settles last,
  // so storing it would overwrite "new".
  answers[2]?.('new');
  await after;
  answers[1]?.('old');
  await before;
  expect(cache.peek('changed')).toBe('new');
});
