/*
 * Tests that a retry through `OnceSender` neither duplicates nor loses a text. A fake backend
 * fails on demand, before or after it has stored the text.
 */
import { expect, it } from 'vitest';
import { ApiCallError, ErrorCode, newNetworkError } from '#/data/errors';
import { OnceSender } from './OnceSender';

/**
 * A refusal is an answer, so the sender knows that nothing was stored. A network error leaves that
 * open.
 */
const refusal = () => new ApiCallError(400, {}, ErrorCode.server, '写点什么');
const lostAnswer = () => newNetworkError('cut off');

/** A fake backend. `isKept` says whether it stores the text before the call fails. */
function newBackend() {
  const texts: string[] = [];
  const mishaps: { error: Error; isKept: boolean }[] = [];
  const sender = new OnceSender<string>(
    async (text) => {
      // Each call uses up one mishap. Once none are left, calls succeed.
      const mishap = mishaps.shift();
      // Stores before throwing, as a backend does whose answer gets lost on the way.
      if (!mishap || mishap.isKept) texts.push(text);
      if (mishap) throw mishap.error;
    },
    async (text) => texts.includes(text),
  );
  return { texts, mishaps, sender };
}

it.each([
  ['the answer was lost', lostAnswer, true, '桥修好了', ['桥修好了']],
  ['the request was lost', lostAnswer, false, '桥修好了', ['桥修好了']],
  ['it was refused', refusal, false, '桥修好了', ['桥修好了']],
  [
    'the answer was lost and the text is another',
    lostAnswer,
    true,
    '桥断了',
    ['桥修好了', '桥断了'],
  ],
])('stores each text once after %s', async (_, newError, isKept, second, texts) => {
  const backend = newBackend();
  backend.mishaps.push({ error: newError(), isKept });
  await expect(backend.sender.send('桥修好了')).rejects.toThrow();
  // The mishap is used up, so this try can't fail. Whether it posts depends on what the first one
  // left behind.
  await backend.sender.send(second);
  expect(backend.texts).toEqual(texts);
});

// The fake would find the first text if it were asked. The second one is stored because a success
// clears `unansweredSince`, and `send` then posts without asking.
it('sends an equal text again after a success', async () => {
  const { texts, sender } = newBackend();
  await sender.send('有水');
  await sender.send('有水');
  expect(texts).toEqual(['有水', '有水']);
});
