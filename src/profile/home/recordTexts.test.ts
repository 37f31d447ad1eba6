/*
 * Checks the date and company texts of the timeline.
 */
import { expect, it } from 'vitest';
import { describeCompany, formatRecordDate } from './recordTexts';

// Months count from 0 in Date, so 2 is March. The epoch counts as no time.
it.each([
  [new Date(2026, 2, 5), '03月05'],
  [new Date(2026, 11, 31, 23), '12月31'],
  [new Date(0), ''],
  [undefined, ''],
])('%s is %j', (time, text) => {
  expect(formatRecordDate(time)).toBe(text);
});

// The number excludes one person: 4 participants read as 3 others.
it.each([
  ['小满来过', 1, '小满来过'],
  ['4人已上车', 4, '和3人一起玩'],
  ['', 4, ''],
])('%j of %d people reads %j', (content, participantsCount, text) => {
  expect(describeCompany({ content, participantsCount })).toBe(text);
});
