/*
 * Pins the texts for body measures and birthdays, including the cases with missing parts.
 */
import { create } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import { DateSchema } from '#/proto/gen/types_pb';
import { describeBirthday, describeBody } from './profileTexts';

it.each([
  [0, 0, ''],
  [170, 0, '170cm'],
  [0, 65_000, '65.0kg'],
  [170, 65_500, '170cm/65.5kg'],
])('describes %d cm and %d g as "%s"', (heightCentimeter, weightGram, text) => {
  expect(describeBody({ heightCentimeter, weightGram })).toBe(text);
});

// An undefined day is passed on as it is, the others become messages. Year 999,999 lies beyond the
// range of a JavaScript `Date`, so it gives the placeholder.
it.each([
  [undefined, ''],
  [{}, ''],
  [{ year: 1996 }, ''],
  [{ year: 1996, month: 2, day: 9 }, '1996-2-9'],
  [{ year: 999_999, month: 2, day: 9 }, '--'],
])('describes the birthday %j as "%s"', (day, text) => {
  expect(describeBirthday(day && create(DateSchema, day))).toBe(text);
});
