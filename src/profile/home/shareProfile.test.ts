/*
 * Checks which lines reach the shared card, and in which order.
 */
import { create, type MessageInitShape } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import { GenderOfPeltra } from '#/proto/gen/peltra/person_pb';
import { GetProfileV2ResponseSchema } from '#/proto/gen/peltra/profile_pb';
import { listCardLines } from './shareProfile';

// Without club and squad, five general lines fill the card. With both, three personal lines come
// first and leave room for two general ones.
it.each<[MessageInitShape<typeof GetProfileV2ResponseSchema>, string[]]>([
  [
    { base: { gender: GenderOfPeltra.GENDER_MALE } },
    ['这个人爱好很广泛', '多少沾点运动（但不多', '神秘的伙伴', '要去哪里玩？', '有趣活动聚集地'],
  ],
  [
    { base: { clubInfo: { name: '山野户外' } }, squad: { name: '一队' } },
    ['创办者是一位酷酷的girl', '山野户外', '一队', '这个人爱好很广泛', '多少沾点运动（但不多'],
  ],
])('the card of %j says five things', (profile, lines) => {
  expect(listCardLines(create(GetProfileV2ResponseSchema, profile))).toEqual(lines);
});
