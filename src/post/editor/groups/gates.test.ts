/*
 * Checks the gate rules as tables: who may use which control, who is offered the professional
 * edition and who gets which refusal. `tryAll` runs a check for four kinds of people, first with
 * editions on sale and then without, and returns two rows of four answers in the order of
 * `editions`. Expected rows such as `unavailable` and `askBoss` rely on that order. Further tests
 * cover numeric limits, locks after publishing and the switch of template.
 */
import { create } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import { ClubStatus } from '#/proto/gen/peltra/club_pb';
import { TierLimitation_PostSchema } from '#/proto/gen/subscription_pb';
import { checkGate, checkProfessionalTemplate, type GatedControl, isLocked } from './gates';

const editions = ['boss', 'professionalBoss', 'manager', 'professionalManager'] as const;

/** The answers to each of `editions`, first while editions are on sale, then while they aren't. */
function tryAll(check: (edition: Parameters<typeof checkGate>[1]) => ReturnType<typeof checkGate>) {
  return [true, false].map((isOnSale) =>
    editions.map((person) => {
      // Both properties are read from the name. Lower case is needed because "professionalBoss"
      // ends with a capital "Boss".
      const isProfessional = person.startsWith('professional');
      const isBoss = person.toLowerCase().endsWith('boss');
      const answer = check({ isOnSale, isProfessional, isBoss });
      // Refusals are reduced to their text, so rows can be compared as plain strings.
      return typeof answer === 'string' ? answer : answer.refusal;
    }),
  );
}

const all = (answer: string) => editions.map(() => answer);
const open = all('open');
/**
 * Only a boss without the professional edition can buy it, so "sell" appears once, in the first
 * place.
 */
const unavailable = ['sell', '暂不可用', '暂不可用', '暂不可用'];
const askBoss = ['sell', '暂不可用', '请联系主理人升级专业版', '请联系主理人升级专业版'];

it.each<[GatedControl, string[]]>([
  ['joinDeadline', unavailable],
  ['startJoinTime', unavailable],
  ['allowOverbook', unavailable],
  ['onePerPerson', unavailable],
  ['joinLimit', askBoss],
  ['refundPolicy', askBoss],
  ['questionnaire', askBoss],
  ['insurance', open],
])('opens %s only with the right for it, unless no edition is on sale', (control, answers) => {
  // No limits are passed, so no right is present. The first row has editions on sale, the second
  // doesn't.
  expect(tryAll((edition) => checkGate(control, edition))).toEqual([answers, open]);
});

/**
 * Maps each control to its right. The names mislead: `setJoinLimit` belongs to `onePerPerson`,
 * while `joinLimit` needs `setJoinMemberRangeLimit`.
 */
const flags = {
  joinDeadline: 'setJoinDeadLine',
  startJoinTime: 'setJoinStartTime',
  allowOverbook: 'setOverbook',
  onePerPerson: 'setJoinLimit',
  joinLimit: 'setJoinMemberRangeLimit',
  refundPolicy: 'setRefundRule',
  questionnaire: 'setQuestionnaire',
} as const;

it('opens exactly one control with each right', () => {
  const controls = Object.keys(flags) as (keyof typeof flags)[];
  for (const owned of controls) {
    const limits = create(TierLimitation_PostSchema, { [flags[owned]]: true });
    const edition = { isOnSale: true, isProfessional: false, isBoss: false, limits };
    expect(controls.filter((control) => checkGate(control, edition) === 'open')).toEqual([owned]);
  }
});

// Some rows set the other limit too, to catch a mix-up: 51 people would pass if `groupLimit: 60`
// were read instead of 50.
it.each<[GatedControl, number, object | undefined, string]>([
  ['addGroup', 3, { groupLimit: 3 }, ''],
  ['addGroup', 4, { groupLimit: 3, participantsLimit: 50 }, '发布活动最多支持3个分组'],
  ['headcount', 50, { participantsLimit: 50 }, ''],
  ['headcount', 51, { participantsLimit: 50, groupLimit: 60 }, '发布活动最多支持50人'],
  ['headcount', 1, undefined, '发布活动最多支持0人'],
])('%s: %i of %o', (control, wanted, fields, refusal) => {
  const limits = fields && create(TierLimitation_PostSchema, fields);
  // Limits hold even when nothing is on sale. Then the boss gets the refusal as well, instead of
  // "sell".
  const answers = refusal ? [['sell', ...all(refusal).slice(1)], all(refusal)] : [open, open];
  expect(tryAll((edition) => checkGate(control, { ...edition, limits }, wanted))).toEqual(answers);
});

it('locks the settings that people have signed up with', () => {
  const controls = [...Object.keys(flags), 'insurance', 'headcount', 'addGroup'] as GatedControl[];
  const findLocked = (mode: 'create' | 'edit', isNew: boolean) =>
    controls.filter((control) => isLocked(control, mode, { isNew }));
  const ofCampaign = ['refundPolicy', 'questionnaire'];
  const ofGroup = ['startJoinTime', 'allowOverbook', 'onePerPerson', 'joinLimit', 'insurance'];
  expect(findLocked('create', false)).toEqual([]);
  expect(findLocked('edit', true)).toEqual(ofCampaign);
  // Sets ignore order, as `controls` lists the locked ones in a different order.
  expect(new Set(findLocked('edit', false))).toEqual(new Set([...ofCampaign, ...ofGroup]));
});

it('opens the professional template with the edition, or while none is on sale', () => {
  const tryTemplate = (status: ClubStatus) =>
    tryAll((edition) => checkProfessionalTemplate(edition, status));
  expect(tryTemplate(ClubStatus.ACTIVE)).toEqual([
    ['sell', 'open', '请联系主理人升级专业版', 'open'],
    open,
  ]);
  // An unfounded club is refused before the edition is looked at, so all eight answers are the
  // same.
  const toPublish = all('发布成功后，才可以使用专业版');
  expect(tryTemplate(ClubStatus.PRE_SET)).toEqual([toPublish, toPublish]);
});
