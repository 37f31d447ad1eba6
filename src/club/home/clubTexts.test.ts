/*
 * Checks the lines on a club's card and the splitting of amounts.
 */
import { create } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import { GetClubInfoResponseSchema } from '#/proto/gen/peltra/club_pb';
import { GenderOfPeltra } from '#/proto/gen/peltra/person_pb';
import { listCardLines } from './shareClub';
import { splitAmount } from './splitAmount';

const { GENDER_MALE, GENDER_UNSPECIFIED } = GenderOfPeltra;

// 99 and 100 lie on either side of the limit for showing the number. The second row also covers an
// unspecified gender and an empty city, whose line is dropped.
it.each([
  [99, GENDER_MALE, '杭州', '创办者是一位帅帅的boy|山野|一起去哪儿玩？|杭州|有趣活动聚集地'],
  [100, GENDER_UNSPECIFIED, '', '创办者是一位酷酷的girl|山野|给100个伙伴带来了快乐|有趣活动聚集地'],
])('describes a club with %i people on its card', (participantsCount, gender, city, lines) => {
  const clubInfo = { division: { name: city } };
  const profile = { nickname: '山野', gender, clubInfo };
  const club = create(GetClubInfoResponseSchema, { participantsCount, profile });
  expect(listCardLines(club).join('|')).toBe(lines);
});

// A fraction of one digit is kept as it is, not padded.
it.each([
  ['87815.50', '87815', '50'],
  ['12', '12', '00'],
  ['.5', '0', '5'],
  ['', '0', '00'],
])('splits an amount of "%s"', (amount, yuan, fen) => {
  expect(splitAmount(amount)).toEqual([yuan, fen]);
});
