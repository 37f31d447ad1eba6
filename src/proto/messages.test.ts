/*
 * Checks `isDefaultMessage` with an empty list, an explicit empty string and a message parsed from
 * bytes.
 */
import { create, fromBinary } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import { StuffClubSchema } from './gen/peltra/club_stuff_pb';
import { UserBaseProfileSchema } from './gen/peltra/person_pb';
import { isDefaultMessage } from './messages';

it('tells whether a message has no field set', () => {
  expect(
    isDefaultMessage(UserBaseProfileSchema, create(UserBaseProfileSchema, { icons: [] })),
  ).toBe(true);
  // The field is given explicitly, so it counts as set although its text is empty.
  expect(isDefaultMessage(UserBaseProfileSchema, create(UserBaseProfileSchema, { id: '' }))).toBe(
    false,
  );
  const unknownRole = fromBinary(StuffClubSchema, new Uint8Array([0x28, 0x02]));
  expect(isDefaultMessage(StuffClubSchema, unknownRole)).toBe(false);
});
