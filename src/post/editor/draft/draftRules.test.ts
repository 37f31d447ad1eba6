/*
 * Checks the rules that decide whether a campaign may be published, how its refund rule reads, how
 * deadlines follow a new start, which template a copy opens in and what the next group is called.
 * The cases derive from one complete draft and one complete group, which `stateOf` copies with a
 * few fields replaced, so no test changes what another one sees. Times are fixed local dates
 * counted from a shared start, and the current time is passed in where a rule needs it.
 */
import { expect, it } from 'vitest';
import { ClubStatus } from '#/proto/gen/peltra/club_pb';
import {
  type CampaignDraft,
  type CampaignEditorState,
  type CampaignGroupDraft,
  newCampaignDraft,
  newCampaignGroup,
} from './campaignDraft';
import {
  chooseTemplateKind,
  describeRefund,
  findMissing,
  hasEarlyDeadline,
  moveDeadlines,
  nameNextGroup,
} from './draftRules';

/**
 * Months count from zero, so this is 9 May at 9:00.
 */
const start = new Date(2026, 4, 9, 9);
const secondsBefore = (seconds: number) => new Date(start.getTime() - seconds * 1000);

const draft: CampaignDraft = {
  ...newCampaignDraft(),
  title: '九溪夜跑',
  content: '跑完喝汤',
  tagId: 105,
  location: { name: '九溪', address: '', latitude: 30.2, longitude: 120.1 },
  start,
  end: new Date(2026, 4, 9, 12),
  standardRefundPolicy: 'anyTime',
};
/**
 * A price of 0 is valid; only an undefined price counts as missing. The deadline is 8:00, one hour
 * before the start.
 */
const group: CampaignGroupDraft = {
  ...newCampaignGroup('第一组'),
  headcount: 12,
  price: 0,
  joinDeadline: secondsBefore(3600),
};

/**
 * The changes are spread last, so a field given as undefined overrides the valid one. That is how
 * the cases below unset a field.
 */
const stateOf = (
  draftChanges: Partial<CampaignDraft> = {},
  groupChanges: Partial<CampaignGroupDraft> = {},
  templateKind: CampaignEditorState['templateKind'] = 'professional',
): CampaignEditorState => ({
  mode: 'create',
  clubId: 'c',
  clubStatus: ClubStatus.ACTIVE,
  templateKind,
  draft: { ...draft, ...draftChanges },
  groups: [{ ...group, ...groupChanges }],
  loadedMedia: [],
  insuranceCanApply: false,
  insurancePlans: [],
});

const unnamed = stateOf({}, { name: '' });
const undecided = { standardRefundPolicy: undefined };
const sent = { status: 'success' } as const;

// Many rows have a second problem that is checked later, so they fix the order of the checks too:
// with a blank title and no content, the title is reported. The third element is the media; a row
// without it gets one finished upload. An opening 3599 seconds before the start is one second
// after the deadline and fails, while 3600 equals the deadline and passes.
it.each<[string | undefined, CampaignEditorState, Parameters<typeof findMissing>[1]?]>([
  [undefined, stateOf()],
  ['请至少上传一张图片', stateOf({ title: '' }), []],
  ['图片还在上传，请稍等', stateOf({ title: '' }), [sent, { status: 'uploading' }]],
  ['有图片没有上传成功，请重试或删除', stateOf(), [sent, { status: 'failed' }]],
  ['请填写活动标题', stateOf({ title: ' ', content: '' })],
  ['请填写活动内容', stateOf({ content: '', tagId: undefined })],
  ['请选择活动标签', stateOf({ tagId: undefined, location: undefined })],
  ['请选择集合地点', stateOf({ location: undefined, end: undefined })],
  ['请选择活动时间', stateOf({ end: undefined, ...undecided })],
  ['请选择退款政策', stateOf(undecided, { headcount: 0 })],
  ['人数不能为0', stateOf({}, { headcount: 0, price: undefined })],
  ['价格不能为空', stateOf({}, { price: undefined, joinDeadline: undefined })],
  ['请选择报名截止时间', stateOf({}, { joinDeadline: undefined })],
  [
    '第二组：请选择报名截止时间',
    { ...unnamed, groups: [group, { ...group, name: '', joinDeadline: undefined }] },
  ],
  ['定时报名时间不能晚于报名截止时间', stateOf({}, { startJoinTime: secondsBefore(3599) })],
  [undefined, stateOf({}, { startJoinTime: secondsBefore(3600) })],
  [undefined, unnamed],
  ['分组名称不能为空', { ...unnamed, groups: [group, ...unnamed.groups] }],
  // The quick template has its own deadline and refund policy.
  [undefined, stateOf(undecided, { joinDeadline: undefined }, 'easily')],
  [undefined, stateOf({}, { startJoinTime: start }, 'easily')],
])('%s', (missing, state, media = [sent]) => {
  expect(findMissing(state, media)).toBe(missing);
});

it('asks about a deadline almost a day before the start, but not in the quick template', () => {
  const isEarly = (seconds: number, kind?: 'easily') =>
    hasEarlyDeadline(stateOf({}, { joinDeadline: secondsBefore(seconds) }, kind));
  // The limit of 86,300 seconds is inclusive. An undefined `kind` falls back to the professional
  // template of `stateOf`.
  expect([isEarly(86_299), isEarly(86_300), isEarly(86_300, 'easily')]).toEqual([
    false,
    true,
    false,
  ]);
});

it.each([
  [36, '活动开始前36小时申请，退款100%'],
  [72, '活动开始前3天申请，退款100%'],
  [240, '活动开始前10天申请，退款100%'],
])('names a refund rule of %i hours as the presets are named', (hours, text) => {
  // The group's own terms take precedence over the draft's standard policy, so the text describes
  // these. 36 hours stay hours, while 72 become 3 days.
  const refundTerms = { leadMs: hours * 3_600_000, tiers: [] };
  expect(describeRefund(stateOf({}, { refundTerms }))).toBe(text);
});

/**
 * `on(9)` equals `start`, the old start in the cases below.
 */
const on = (day: number, hour = 9) => new Date(2026, 4, day, hour);

// Moving the start from 9 to 6 May shifts a deadline on the 8th to the 5th. With a start on the
// 2nd, a deadline on the 7th would land on 30 April, before the current time, so it becomes the
// new start. An opening moves only if it would be later than the new deadline.
it.each<[string, Date, Partial<CampaignGroupDraft>, Partial<CampaignGroupDraft>]>([
  ['stays before the new start', on(8), { joinDeadline: on(7) }, { joinDeadline: on(7) }],
  ['moves with an earlier start', on(6), { joinDeadline: on(8) }, { joinDeadline: on(5) }],
  ['that is the start moves back', on(6), { joinDeadline: on(9) }, { joinDeadline: on(6) }],
  ['that is the start moves forth', on(12), { joinDeadline: on(9) }, { joinDeadline: on(12) }],
  ['never ends in the past', on(2), { joinDeadline: on(7) }, { joinDeadline: on(2) }],
  [
    'takes the opening along',
    on(6),
    { joinDeadline: on(8), startJoinTime: on(7) },
    { joinDeadline: on(5), startJoinTime: on(4) },
  ],
])('a deadline %s', (_, newStart, fields, expected) => {
  const groups = moveDeadlines([{ ...group, ...fields }], start, newStart, on(1));
  // `toEqual` ignores keys that are undefined, which matters because a moved group gets a
  // `startJoinTime` key even if it has no opening.
  expect(groups).toEqual([{ ...group, ...expected }]);
});

it('opens the copy of a professional campaign in the template that the club may use', () => {
  // One sign-up per person needs the professional template, as do the shared draft's refund policy
  // and the group's deadline. A quick result therefore comes from the club's side.
  const copy = stateOf({}, { onePerPerson: true });
  const choose = (status: ClubStatus, edition?: { isOnSale: boolean; isProfessional: boolean }) =>
    chooseTemplateKind(copy, status, edition && { ...edition, isBoss: true });
  const basic = { isOnSale: true, isProfessional: false };
  // Only a basic edition on sale locks the professional template here. An undefined edition
  // doesn't lock it, but the `PRE_SET` status leads to the quick one even without an edition.
  expect([
    choose(ClubStatus.ACTIVE, basic),
    choose(ClubStatus.ACTIVE, { ...basic, isProfessional: true }),
    choose(ClubStatus.ACTIVE, { ...basic, isOnSale: false }),
    choose(ClubStatus.ACTIVE),
    choose(ClubStatus.PRE_SET),
  ]).toEqual(['easily', 'professional', 'professional', 'professional', 'easily']);
});

// Counting starts at the number of groups plus one, so gaps aren't filled: with the first and
// third names taken, it tries the third, then settles on the fourth.
it.each([
  [['第一组', '第二组'], '第三组'],
  [['第一组', '第三组'], '第四组'],
])('names another group beside %s', (names, name) => {
  expect(nameNextGroup(names.map(newCampaignGroup))).toBe(name);
});
