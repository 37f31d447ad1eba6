/*
 * Makes the large crowd of random people, with ids from u10001 on. One seeded generator makes all
 * draws, so their order determines every person.
 */
import { GenderOfPeltra } from '#/proto/gen/peltra/person_pb';
import { seededRandom } from '../random.ts';
import { newPerson, type Person } from './people.ts';

/**
 * Must not fall below the 2979 followers that one club takes from the crowd, or that club gets
 * fewer without an error.
 */
const crowdSize = 3200;
/**
 * One character per surname. With 14 given names they make 280 nicknames, so nicknames repeat and
 * only ids are unique.
 */
const surnames = '王李张刘陈杨黄赵吴周徐孙马朱胡郭何林高罗';
const givenNames = '小然 一鸣 子墨 雨桐 思远 晓峰 安安 若溪 天佑 星河 可乐 豆豆 北北 乐乐'.split(
  ' ',
);
const signs = [
  '',
  '周末出门，风雨无阻',
  '想去看看山那边是什么',
  '刚刚开始徒步，请多关照，也请走慢一点等等我，我会带好吃的',
  '跑步、做饭、晒太阳',
];
const genders = [
  GenderOfPeltra.GENDER_FEMALE,
  GenderOfPeltra.GENDER_MALE,
  GenderOfPeltra.GENDER_UNSPECIFIED,
];

/** People without a story, enough of them for long lists. */
export function createCrowd(): Person[] {
  const random = seededRandom('crowd');
  return Array.from({ length: crowdSize }, (_, index) => {
    const gender = random.pick(genders);
    // Reuse some faces, so that a long list needs few pictures.
    const face = random.integer(0, 30) * 2;
    const avatar =
      gender === GenderOfPeltra.GENDER_FEMALE
        ? `/pictures/face/f-${face + 1}.webp`
        : `/pictures/face/m-${face}.webp`;
    const hasFace = random.chance(0.9);
    return {
      ...newPerson(`u${10_001 + index}`, String(15_000_000_001 + index)),
      nickname: random.pick([...surnames]) + random.pick(givenNames),
      gender,
      sign: random.pick(signs),
      avatar: hasFace ? avatar : '',
      photos: hasFace ? [{ id: `avatar-u${10_001 + index}`, path: avatar }] : [],
    };
  });
}
