/*
 * Pins the wording for comments and distances.
 */
import { expect, it } from 'vitest';
import { describeComments, formatDistanceToPlace } from './reportTexts';

it.each([
  [0, '', '评论'],
  [2, '', '2'],
  [0, '路通了', '评论丨路通了'],
  [3, '路通了', '3丨路通了'],
])('%i comments, the last one "%s"', (commentCount, latestComment, text) => {
  expect(describeComments({ commentCount, latestComment })).toBe(text);
});

// 999.6 stays in metres because the unit is chosen before rounding, and NaN gives the placeholder.
it.each([
  [999.4, '999m'],
  [999.6, '1000m'],
  [1234, '1.23km'],
  [Number.NaN, '--'],
])('%f metres', (metres, text) => {
  expect(formatDistanceToPlace(metres)).toBe(text);
});
