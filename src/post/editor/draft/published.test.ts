/*
 * Publishes campaigns to a sandbox backend through the editor's own request builders, then reads
 * them back to check what was kept and what was refused. `stateOf` builds an editor state,
 * `publish` sends it, and `readPost` and `openEditor` fetch the result as raw messages or as a
 * state that can be saved again. The organiser's client and its picture ids are shared and filled
 * in once before the tests. Some tests also enter as a guest or for a club without the
 * professional edition.
 */
import { create } from '@bufbuild/protobuf';
import { timestampFromDate, timestampMs } from '@bufbuild/protobuf/wkt';
import { beforeAll, expect, it } from 'vitest';
import {
  CampaignJoinLimit,
  InsurancePlanCode,
  RefundPolicySchema,
} from '#/proto/gen/peltra/campaign_pb';
import { ClubStatus } from '#/proto/gen/peltra/club_pb';
import { InsurancePlanSchema } from '#/proto/gen/peltra/identity_pb';
import { DecimalSchema } from '#/proto/gen/types_pb';
import { sendFile } from '../../../../sandbox/testClient';
import { provideSandbox } from '../../../../sandbox/testSandbox';
import { days, hours } from '../../../../sandbox/world/time';
import {
  type CampaignEditorState,
  type CampaignGroupDraft,
  newCampaignDraft,
  newCampaignGroup,
} from './campaignDraft';
import { findTemplateKind } from './draftRules';
import { readCampaign } from './readCampaign';
import {
  type RefundChoice,
  refundPolicyPresets,
  type StandardRefundPolicy,
  standardRefundPolicies,
} from './refundPolicies';
import { buildCreateRequest, buildRequestGroup, buildUpdateRequest } from './requests';

const sandbox = provideSandbox();
type Peltra = Awaited<ReturnType<typeof sandbox.enterAs>>;

/** Founds one club with the professional edition, and manages one without. */
const organiser = '13800000001';
const [professionalClub, basicClub] = ['c101', 'c102'];
const guest = '13800000002';

/**
 * Both are still unset while `it.each` builds its tables, so the tables can't use them. `publish`
 * and `readPost` can have them as defaults, since a default is evaluated at the call.
 */
let club: Peltra;
let pictureIds: string[];

/**
 * Borrows the pictures of the first campaign listed, so that no upload is needed. Empty if there
 * is no campaign.
 */
async function listPictures(peltra: Peltra, clubId: string): Promise<string[]> {
  const { items } = await peltra.callListCampaignsByCreatorId({ id: clubId });
  return items[0]?.post?.images.map(({ id }) => id) ?? [];
}

beforeAll(async () => {
  club = await sandbox.enterAs(organiser, professionalClub);
  pictureIds = await listPictures(club, professionalClub);
});

/**
 * Rounded up to a full hour: 10:20 becomes 11:00. Starting nine days later leaves room for the
 * longest refund lead of 168 hours, whose deadline is then still two days ahead.
 */
const hour = Math.ceil(Date.now() / hours(1)) * hours(1);
const start = new Date(hour + days(9));
const before = (time: number) => new Date(start.getTime() - time);

/**
 * The price is in fen, so 9950 stands for 99.50.
 */
const quickGroup: CampaignGroupDraft = {
  ...newCampaignGroup('第一组'),
  headcount: 20,
  price: 9950,
  insurancePlanCode: InsurancePlanCode.HIGH_202304,
};
const group: CampaignGroupDraft = { ...quickGroup, joinDeadline: before(hours(5)) };
const anyTime: RefundChoice = { standardRefundPolicy: 'anyTime' };

/**
 * `refund` is spread over the draft last and can carry other draft fields, such as a
 * questionnaire. `changes` replaces whole top-level fields: a `draft` in it would discard the
 * default one together with `refund`.
 */
const stateOf = (
  changes: Partial<CampaignEditorState>,
  refund: RefundChoice | object = {},
): CampaignEditorState => ({
  mode: 'create',
  clubId: professionalClub,
  clubStatus: ClubStatus.ACTIVE,
  templateKind: 'professional',
  draft: {
    ...newCampaignDraft(),
    title: '云栖夜爬',
    content: '带上头灯',
    tagId: 101,
    furtherTagIds: [102],
    location: { name: '云栖竹径入口', address: '梅灵南路', latitude: 30.1806, longitude: 120.0953 },
    start,
    end: new Date(start.getTime() + hours(4)),
    ...refund,
  },
  groups: [group],
  loadedMedia: [],
  insuranceCanApply: true,
  insurancePlans: [
    create(InsurancePlanSchema, { insurancePlanCode: quickGroup.insurancePlanCode }),
  ],
  ...changes,
});

async function publish(state: CampaignEditorState, peltra = club, media = pictureIds) {
  const { campaignBaseInfo } = await peltra.callCreateCampaignV2(buildCreateRequest(state, media));
  return campaignBaseInfo?.postId ?? '';
}

async function readPost(postId: string, peltra = club) {
  const [{ campaign, post }, { details }] = await Promise.all([
    peltra.callGetCampaign({ postId }),
    peltra.callListCampaignDetails({ choice: { case: 'postId', value: postId } }),
  ]);
  if (!campaign || !post) throw new Error('nothing published');
  return { campaign, post, details };
}

/**
 * Mirrors what `openCampaign` does for an edit. The fields that were read replace those of
 * `stateOf`, and the same object stays under `published` as the state before any change.
 */
async function openEditor(postId: string): Promise<CampaignEditorState> {
  const published = readCampaign(await readPost(postId), 'edit', new Date());
  return {
    ...stateOf({ mode: 'edit', templateKind: findTemplateKind(published) }),
    ...published,
    published,
  };
}

const standard = Object.keys(standardRefundPolicies) as StandardRefundPolicy[];
const members = CampaignJoinLimit.CLUB_MEMBER;

// In the rows for group changes the first group stays plain and only the second differs, so groups
// with different rules are read back side by side.
it.each<[string, CampaignEditorState]>([
  [
    'questions that must be answered',
    stateOf({}, { ...anyTime, questionnaireId: 'q', requireQuestionnaire: true }),
  ],
  ['the quick template', stateOf({ templateKind: 'easily', groups: [quickGroup] })],
  ...standard.map((standardRefundPolicy): [string, CampaignEditorState] => [
    `the standard policy ${standardRefundPolicy}`,
    stateOf({}, { standardRefundPolicy }),
  ]),
  ...refundPolicyPresets.map((refundPreset): [string, CampaignEditorState] => [
    `the organiser's own policy of ${refundPreset.hours} hours`,
    stateOf({}, { refundPreset }),
  ]),
  ...[
    { refundTerms: { leadMs: hours(36), tiers: [] } },
    { refundTerms: { leadMs: Infinity, tiers: [] } },
    {
      refundTerms: {
        leadMs: hours(48),
        tiers: [
          { hoursBefore: 48, refundPercent: 80 },
          { hoursBefore: 12, refundPercent: 20 },
        ],
      },
    },
    { joinDeadline: start },
    { joinDeadline: before(days(2)), startJoinTime: before(days(5)) },
    { allowOverbook: false, onePerPerson: true, ticketLimit: 3 },
    { joinLimit: members, requireInsurance: true },
    { joinLimit: CampaignJoinLimit.CLUB_MEMBER_GROUPS, memberGroupIds: ['some', 'others'] },
    { insurancePlanCode: InsurancePlanCode.WITH_OUT, price: 0 },
  ].map((changes): [string, CampaignEditorState] => [
    `a group with ${Object.keys(changes).join(', ')}`,
    stateOf({ groups: [group, { ...group, name: '第二组', ...changes }] }, anyTime),
  ]),
])('opened again and saved, a campaign with %s stays as it is', async (_, written) => {
  const postId = await publish(written);
  const published = await readPost(postId);
  const opened = await openEditor(postId);
  // Compared as request groups, because the opened drafts carry the backend's ids.
  const asWritten = written.groups.map((one) => buildRequestGroup(written, one));
  expect(opened.groups.map((one) => buildRequestGroup(opened, one))).toEqual(asWritten);
  expect(opened.templateKind).toBe(written.templateKind);
  // The refund choice is left out: reading derives it anew from the groups' terms and leaves it
  // undefined if they differ.
  const { refundPreset, standardRefundPolicy, ...texts } = { ...written.draft, postId };
  expect(opened.draft).toMatchObject(texts);

  const unchanged = buildUpdateRequest(opened, pictureIds);
  expect(unchanged).toMatchObject({ newGroups: [], updates: [], deletedGroupIds: [] });
  await club.callUpdatePost(unchanged);
  expect(await readPost(postId)).toEqual(published);

  // On another day, the time to leave without asking moves along.
  const later = (time = start) => new Date(time.getTime() + days(2));
  // The refund terms aren't touched, as they are relative to the start. With a lead of 36 hours, a
  // start on the 10th at 12:00 has its deadline on the 9th at 00:00. Moved to the 12th, the
  // deadline must be the 11th at 00:00.
  const moved = {
    ...opened,
    draft: { ...opened.draft, start: later(), end: later(opened.draft.end) },
    groups: opened.groups.map((one) => ({ ...one, joinDeadline: later(one.joinDeadline) })),
  };
  await club.callUpdatePost(buildUpdateRequest(moved, pictureIds));
  const listDeadlines = ({ details }: typeof published) =>
    details.map(({ campaignInfo }) => {
      // Undefined for a group that people can only leave by asking. The expectation below keeps it
      // undefined.
      const deadline = campaignInfo?.quitDeadline;
      return deadline && timestampMs(deadline);
    });
  expect(listDeadlines(await readPost(postId))).toEqual(
    listDeadlines(published).map((deadline) => deadline && deadline + days(2)),
  );
});

it('a campaign is found, follows its sign-up rules, and keeps the places of its participants', async () => {
  const groups = [
    { ...group, price: 0, headcount: 2, onePerPerson: true },
    { ...group, name: '会员组', joinLimit: CampaignJoinLimit.CLUB_MEMBER_GROUPS },
  ];
  const title = '只在测试里的夜爬';
  const state = stateOf({ groups }, anyTime);
  const postId = await publish({ ...state, draft: { ...state.draft, title } });
  const visitor = await sandbox.enterAs(guest);
  const { items } = await visitor.callSearchPost({ keyword: title });
  expect(items.map(({ post }) => post?.id)).toEqual([postId]);
  const { items: ofClub } = await visitor.callListCampaignsByCreatorId({
    id: professionalClub,
    keyWord: title,
  });
  expect(ofClub).toHaveLength(1);
  // The range starts and ends at the same instant, so a campaign that starts exactly then must
  // count as inside.
  const time = state.draft.start && timestampFromDate(state.draft.start);
  const { userItems } = await visitor.callListRecommendedUsers({
    city: '330100',
    startTimeRange: { start: time, end: time },
  });
  expect(userItems.map(({ post }) => post?.id)).toContain(postId);

  const [open, closed] = (await readPost(postId)).details.map(
    ({ campaignInfo }) => campaignInfo?.id,
  );
  const buy = (campaignId = '', count = 1) =>
    visitor.callJoinCampaign({ campaignId, ticket: { count } });
  // Both places are still free, so it is the limit per person that refuses two tickets, not the
  // headcount.
  await expect(buy(open, 2)).rejects.toMatchObject({ code: 'TICKET_LIMIT' });
  await expect(buy(closed)).rejects.toMatchObject({ code: 'MEMBERS_ONLY' });
  await buy(open);

  const opened = await openEditor(postId);
  // A group that is missing from the list is deleted. That fails for the first group, where the
  // guest holds a ticket.
  const save = (kept: CampaignGroupDraft[]) =>
    club.callUpdatePost(buildUpdateRequest({ ...opened, groups: kept }, pictureIds));
  const [first, second] = opened.groups as [CampaignGroupDraft, CampaignGroupDraft];
  await expect(save([second])).rejects.toMatchObject({ code: 'GROUP_IN_USE' });
  await expect(
    visitor.callUpdatePost(buildUpdateRequest(opened, pictureIds)),
  ).rejects.toMatchObject({ status: 403 });
  // The guest's ticket fills the only place left in the first group. The new group copies the
  // earlier headcount of two and is empty. The members' group is dropped, which works as nobody
  // has joined it.
  await save([{ ...first, headcount: 1 }, newGroupLike(first)]);
  const { details } = await readPost(postId);
  expect(details.map(({ groupName, remainCount }) => [groupName, remainCount])).toEqual([
    ['第一组', 0],
    ['新的一组', 2],
  ]);
});

/**
 * Also copies the deadlines and refund terms. Tests further up can use this constant, because
 * their bodies run after the whole module is evaluated.
 */
const newGroupLike = (known: CampaignGroupDraft) => ({
  ...known,
  id: 'new',
  isNew: true,
  name: '新的一组',
});

it('without the professional edition a club has the quick rules, few groups and few people', async () => {
  const basic = await sandbox.enterAs(organiser, basicClub);
  const media = await listPictures(basic, basicClub);
  // The last use below succeeds, so the leftover questionnaire id must not get a quick campaign
  // refused.
  const quick = (groups: CampaignGroupDraft[]) =>
    publish(
      // Questions from a time with the edition. The quick template doesn't show them.
      stateOf({ templateKind: 'easily', groups }, { questionnaireId: 'asked-before' }),
      basic,
      media,
    );
  await expect(publish(stateOf({}, anyTime), basic, media)).rejects.toMatchObject({ status: 403 });
  await expect(quick([{ ...quickGroup, headcount: 51 }])).rejects.toMatchObject({
    msg: '发布活动最多支持50人',
  });
  await expect(quick([quickGroup, quickGroup, quickGroup])).rejects.toMatchObject({
    msg: '发布活动最多支持2个分组',
  });

  const opened = await openEditor(await quick([quickGroup]));
  // Both calls use the professional template and differ in `allowOverbook` alone, so it is this
  // rule that is refused.
  const addGroup = (changes: Partial<CampaignGroupDraft>) => {
    const [first = group] = opened.groups;
    const groups = [first, { ...newGroupLike(first), ...changes }];
    const changed = { ...opened, templateKind: 'professional' as const, groups };
    return basic.callUpdatePost(buildUpdateRequest(changed, media));
  };
  await expect(addGroup({ allowOverbook: false })).rejects.toMatchObject({ status: 403 });
  await addGroup({});
});

it('a copy of a campaign that is over takes its groups and its refund rule', async () => {
  const over = await readPost('over');
  const copy = readCampaign(over, 'create', new Date());
  // The draft holds fen and the backend a decimal text: 9950 / 100 and `Number('99.50')` both give
  // 99.5. A draft without a price counts as 0.
  const summary = (count: number | undefined, price: string | undefined) => [count, Number(price)];
  expect(copy.groups.map(({ headcount, price = 0 }) => [headcount, price / 100])).toEqual(
    over.details.map(({ campaignInfo }) =>
      summary(campaignInfo?.personNumberOfTeam, campaignInfo?.price?.value),
    ),
  );
  // This policy is a full refund until 24 hours before the start and 50% after that.
  expect(copy.draft).toMatchObject({ standardRefundPolicy: 'oneDayBeforeStart', start: undefined });
});

const refundOf = (refundPercent: number) =>
  create(RefundPolicySchema, { items: [{ hoursBefore: 24, refundPercent }] });
const priceOf = (value: string) => create(DecimalSchema, { value });

// `Number` would read `1e3` as 1000 and an empty text as 0, and 0.001 is a tenth of a fen, so a
// plain conversion wouldn't catch these prices.
it.each<[string, changes: object, groupChanges: object]>([
  ['a title without an end', { title: '爬'.repeat(101) }, {}],
  ['a refund of more than was paid', {}, { refundPolicy: refundOf(500) }],
  ['a refund below nothing', {}, { refundPolicy: refundOf(-1) }],
  ...['Infinity', '1e3', '-5', '0.001', ''].map((price): [string, object, object] => [
    `the price "${price}"`,
    {},
    { perParticipantPrice: priceOf(price) },
  ]),
])('the backend refuses %s', async (_, changes, groupChanges) => {
  // The changes are made on the finished request, so they reach the backend without passing the
  // builder. Each replaces a whole field.
  const request = Object.assign(buildCreateRequest(stateOf({}, anyTime), pictureIds), changes);
  Object.assign(request.groups[0] ?? {}, groupChanges);
  await expect(club.callCreateCampaignV2(request)).rejects.toMatchObject({ code: 'BAD_CAMPAIGN' });
});

it('founds a preset club with its first campaign, and not before', async () => {
  const newcomer = await sandbox.enterAs(guest);
  // Collects whether the account may create campaigns, its number of clubs and of message
  // summaries, and the club on its profile.
  const look = async () => {
    const { couldCreate } = await newcomer.callCreatePostPreCheck();
    const { stuffClubs } = await newcomer.callListStuffClubs({});
    const { items } = await newcomer.callListClubMessageSummary();
    const { base } = await newcomer.callGetProfileV2({});
    return [couldCreate, stuffClubs.length, items.length, base?.clubInfo?.clubId ?? ''];
  };
  const { clubId } = await newcomer.callPresetClub({});
  const boss = await sandbox.enterAs(guest, clubId);
  // The preset club has no campaign yet to borrow pictures from.
  const media = [await sendFile(boss, 'picture', 'image/png')];
  const quick = stateOf({ templateKind: 'easily', groups: [quickGroup] });
  const nameless = { ...quick, draft: { ...quick.draft, title: '' } };
  // The refused campaign comes first, to show that a failed attempt founds nothing. The accepted
  // one then changes all four values.
  await expect(publish(nameless, boss, media)).rejects.toMatchObject({ code: 'BAD_CAMPAIGN' });
  expect(await look()).toEqual([false, 0, 0, '']);
  await publish(quick, boss, media);
  expect(await look()).toEqual([true, 1, 1, clubId]);
});
