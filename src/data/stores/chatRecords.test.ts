/*
 * Checks that the chat's profiles and campaigns survive encoding and decoding, and what becomes of
 * values that are absent, unknown or cut off.
 */
import { create } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import { GetCampaignResponseSchema } from '#/proto/gen/peltra/campaign_reading_pb';
import { GenderOfPeltra, UserBaseProfileSchema } from '#/proto/gen/peltra/person_pb';
import {
  decodeChatCampaign,
  decodeChatProfile,
  encodeChatCampaign,
  encodeChatProfile,
} from './chatRecords';

const profile = create(UserBaseProfileSchema, {
  id: 'u1',
  nickname: '小鱼',
  gender: 1,
  hasCellphone: true,
});

test('decodes a profile without a birthday as one with zeros', () => {
  const bytes = encodeChatProfile(profile);
  // 83 is the tag of a profile. 'u1' follows as its length 2 in four bytes, lowest first, and the
  // letters 117 and 49. The last four zeros are the length of the empty `imId`.
  expect([...bytes.slice(0, 11)]).toEqual([83, 2, 0, 0, 0, 117, 49, 0, 0, 0, 0]);
  expect(decodeChatProfile(bytes)).toMatchObject({
    ...profile,
    birthday: { year: 0, month: 0, day: 0 },
  });
  // Without the last byte, the flag `hasCellphone`, the reader runs out at the final field.
  expect(() => decodeChatProfile(bytes.slice(0, -1))).toThrow('Not enough bytes available.');
});

test('decodes an unknown gender as unspecified', () => {
  const bytes = encodeChatProfile({ ...profile, gender: 99 as GenderOfPeltra });
  expect(decodeChatProfile(bytes).gender).toBe(GenderOfPeltra.GENDER_UNSPECIFIED);
});

test('decodes a campaign without a loss', () => {
  const campaign = create(GetCampaignResponseSchema);
  expect(decodeChatCampaign(encodeChatCampaign(campaign))).toEqual(campaign);
});
