/*
 * Checks that incomplete content turns into an empty card, that voice lengths end up as whole
 * seconds from 1 to 60, and that invisible characters alone count as blank.
 */
import { expect, it } from 'vitest';
import type { MessageContent } from './chatTypes';
import { isBlankText } from './isBlankText';
import { readContent } from './readContent';

const voice = (seconds: unknown) => ({ kind: 'audio', url: 'voice', seconds });
const unknown = { kind: 'custom' };

// `'long'` becomes NaN when floored and falls back to 1, while -3 is raised to 1 by the lower
// limit.
it.each<[string, unknown, unknown]>([
  ['nothing at all', undefined, unknown],
  ['a text without words', { kind: 'txt' }, unknown],
  ['a notice without people', { kind: 'groupTips', tips: { type: 'join' } }, unknown],
  [
    'a card',
    { kind: 'custom', card: { title: '周末' } },
    { kind: 'custom', card: { title: '周末' } },
  ],
  ['a voice of a day', voice(86_400), voice(60)],
  ['a voice of 2.9 seconds', voice(2.9), voice(2)],
  ['a voice of less than none', voice(-3), voice(1)],
  ['a voice of no length', voice('long'), voice(1)],
])('reads %s', (_, content, expected) => {
  expect(readContent(content as MessageContent)).toEqual(expected);
});

// The family emoji contains zero-width joiners, yet must not count as blank.
it.each([
  ['', true],
  [' \n\u3000', true],
  ['\u200b', true],
  ['\u200d\ufe0f \u3164\ufeff', true],
  ['\u200b好', false],
  ['👨‍👩‍👧', false],
])('sees whether %j is blank', (text, expected) => {
  expect(isBlankText(text)).toBe(expected);
});
