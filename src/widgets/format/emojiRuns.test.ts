/*
 * Checks where a text is split, above all that joined emoji, flags and keycaps stay whole.
 */
import { expect, test } from 'vitest';
import { splitEmojiRuns } from './emojiRuns';

/** Puts brackets around runs of emoji. */
function marked(text: string) {
  // The bars show the borders: one run gives [🐶🐱], two would give [🐶]|[🐱].
  return splitEmojiRuns(text)
    .map((run) => (run.isEmoji ? `[${run.text}]` : run.text))
    .join('|');
}

test.each([
  ['', ''],
  ['周末徒步 10 公里', '周末徒步 10 公里'],
  ['🐶🐱', '[🐶🐱]'],
  ['出发🚴‍♀️走起🏔', '出发|[🚴‍♀️]|走起|[🏔]'],
  ['我❤️山', '我|[❤️]|山'],
  ['一家👨‍👩‍👧‍👦人', '一家|[👨‍👩‍👧‍👦]|人'],
  ['第1️⃣名🇨🇳', '第|[1️⃣]|名|[🇨🇳]'],
  ['晴☀转⭐', '晴|[☀]|转|[⭐]'],
])('%s', (text, runs) => {
  expect(marked(text)).toBe(runs);
});
