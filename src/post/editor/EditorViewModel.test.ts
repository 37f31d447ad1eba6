/*
 * Drives the campaign editor's view model against a sandbox backend, and judges lost answers,
 * second tabs and concurrent edits by what the backend lists afterwards. Tests build a draft
 * through `write` or reopen one through `openEditor`, disturb the connection by replacing the
 * global `fetch`, then publish and read the result back through `peltraClient`. Models of one test
 * share one key-value box, so another `openEditor` stands for a restarted page or a second tab.
 * Dialogs are mocked: without a prepared answer they give undefined, which the model takes as no
 * consent, so an unexpected question stops publishing.
 */
import 'fake-indexeddb/auto';
import { timestampFromMs } from '@bufbuild/protobuf/wkt';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { peltraClient } from '#/data/clients';
import { requestContext } from '#/data/requestContext';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { navigation } from '#/navigation/navigator';
import { addLocalFile, getLocalFile } from '#/platform/media/localFiles';
import { newMediaItem } from '#/platform/media/mediaItem';
import { CampaignJoinLimit, InsurancePlanCode } from '#/proto/gen/peltra/campaign_pb';
import { FeatureControlService } from '#/services/featureControl';
import { clearServices, registerService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { askInConfirmDialog, showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { getToastState } from '#/widgets/toast/toasts';
import { uploadImageFile } from '#/widgets/upload/uploadMedia';
import { logIn } from '../../../sandbox/testClient';
import { provideSandbox } from '../../../sandbox/testSandbox';
import { days, hours } from '../../../sandbox/world/time';
import { loadCampaignSource, readCampaign } from './draft/readCampaign';
import { buildUpdateRequest } from './draft/requests';
import { EditorViewModel } from './EditorViewModel';

vi.mock('#/widgets/dialog/confirmDialog');
vi.mock('#/widgets/upload/uploadMedia');
/**
 * Mock factories are hoisted above the imports, so the map they use must be hoisted as well. It
 * stands in for the files that are stored beside a draft.
 */
const files = vi.hoisted(() => new Map<string, File>());
vi.mock('#/platform/files/appFiles', () => ({
  readAppFile: async (name: string) => files.get(name),
  writeAppFile: async (name: string, file: File) => files.set(name, file),
  deleteAppFiles: async (isUnneeded: (name: string) => boolean) => {
    for (const name of [...files.keys()]) if (isUnneeded(name)) files.delete(name);
  },
}));

const sandbox = provideSandbox();
const [club, otherClub] = ['c101', 'c102'];
/**
 * One mutable object for the whole file: tests switch `currentClubId` on it, and `beforeEach` puts
 * it back.
 */
const userState = {
  currentClubId: club,
  getClubSubscriptionStatus: async () => ({}),
  refreshStaffClubs: async () => ({}),
} as unknown as UserStateService;
/**
 * The next full hour, nine days ahead: at 10:20 UTC this gives 11:00 UTC on the ninth day. Without
 * the rounding, the time would carry stray minutes and milliseconds.
 */
const start = new Date(Math.ceil(Date.now() / hours(1)) * hours(1) + days(9));
/**
 * Filled by `openEditor`, so that `afterEach` can also dispose the models of a test that failed
 * halfway.
 */
let models: EditorViewModel[] = [];

beforeEach(async () => {
  requestContext.initRequestContext(`${sandbox.url}/api/`);
  requestContext.setApiToken((await logIn(sandbox.url, '13800000001')).sessionId);
  // A random name gives the test an empty box. With a constant one, a draft left by an earlier
  // test would be restored here.
  await userKeyValueCache.openKeyValueBox(`person ${Math.random()}`);
  userState.currentClubId = club;
  registerService(UserStateService, userState);
  registerService(FeatureControlService, {
    isClubSubscriptionFeatureEnabled: async () => false,
  } as unknown as FeatureControlService);
  // `publish` ends in `goLocation` once the backend has answered, so the tests count its calls as
  // successful publications.
  vi.spyOn(navigation, 'goLocation').mockResolvedValue();
  vi.spyOn(navigation, 'popOrGoHome').mockResolvedValue();
});

afterEach(() => {
  // Some tests have already disposed a model themselves, so `dispose` must bear a second call.
  for (const model of models) model.dispose();
  models = [];
  clearServices();
  vi.restoreAllMocks();
  // Brings back the real `fetch` even if a test failed before it could do so. The next login needs
  // it.
  vi.unstubAllGlobals();
});

/**
 * Without arguments this opens the new campaign of the current club, including a draft that an
 * earlier model has kept. `findEdit` supplies the arguments for an edit.
 */
async function openEditor(args = {}): Promise<EditorViewModel> {
  const model = new EditorViewModel(args);
  models.push(model);
  await model.reloadViewState();
  return model;
}

/** A complete campaign, with the pictures of an earlier one. */
async function write(title: string): Promise<EditorViewModel> {
  const model = await openEditor();
  // Goes first, because the template is spread over the state and brings no times. The time and
  // title set below complete the draft.
  await model.applyTemplate('jiuxi-1');
  model.setTemplateKind('easily');
  model.setTime({ start, end: new Date(start.getTime() + hours(3)) });
  model.changeDraft({ title });
  return model;
}

/**
 * The keyword also finds longer titles that contain it, so tests whose counts must stay apart need
 * titles that don't contain each other.
 */
async function countPublished(keyWord: string, id = club): Promise<number> {
  return (await peltraClient().callListCampaignsByCreatorId({ id, keyWord })).items.length;
}

it('publishes once after several taps, for the club that it was opened for', async () => {
  const model = await write('一次就够');
  // The switch comes after loading. The model must go on sending the club id from its own state,
  // not the current one or the one in the header.
  userState.currentClubId = otherClub;
  requestContext.setClubIdHeaderValue(otherClub);
  expect(model.missing).toBeUndefined();
  // The first call sets `isPublishing` before its first await, so the second returns at once.
  await Promise.all([model.publish(), model.publish()]);
  // `isPublishing` stays true after a success, so this late tap does nothing either.
  await model.publish();
  expect(await countPublished('一次就够')).toBe(1);
  expect(await countPublished('一次就够', otherClub)).toBe(0);
  expect(navigation.goLocation).toHaveBeenCalledOnce();
});

it('finds a campaign whose response was lost, also after the phone closed the page', async () => {
  const model = await write('信号不好');
  // The backend creates the campaign, but the model sees a failure and keeps the request as
  // unanswered with the draft.
  loseAnswers('CreateCampaignV2');
  await model.publish();
  expect(navigation.goLocation).not.toHaveBeenCalled();
  expect(getToastState().toast?.text).toBe('网络连接失败');

  const reopened = await openEditor();
  expect(reopened.state.draft).toMatchObject({ title: '信号不好', start });
  // The stub is still active, so another create request would fail again. Success here means that
  // the model found the campaign and saved it through `UpdatePost`.
  await reopened.publish();
  expect(navigation.goLocation).toHaveBeenCalledOnce();
  expect(await countPublished('信号不好')).toBe(1);
  // A finished draft is discarded, so the next new campaign starts empty.
  expect((await openEditor()).state.draft.title).toBe('');
});

it('waits for uploads, and keeps the pictures with the draft until the organiser discards it', async () => {
  // The promise below runs its executor at once, which replaces this placeholder with the real
  // resolver before the test needs it.
  let finish = (_: unknown) => {};
  // Both the first model and the reopened one get this same pending promise, so one call of
  // `finish` ends the uploads of both.
  vi.mocked(uploadImageFile).mockReturnValue(
    new Promise((resolve) => {
      finish = resolve;
    }) as never,
  );
  const model = await write('等等照片');
  const picture = new File(['山'], 'mountain.jpg', { type: 'image/jpeg', lastModified: 5 });
  const localUri = addLocalFile(picture);
  model.media.addPickedMedia([newMediaItem('image', { localUri })]);
  await model.publish();
  expect(getToastState().toast?.text).toBe('图片还在上传，请稍等');
  expect(await countPublished('等等照片')).toBe(0);
  // Disposing stores the draft without waiting for the write, so the reopening below is repeated
  // until the picture is there.
  model.dispose();

  const reopened = await vi.waitFor(async () => {
    const next = await openEditor();
    // A restored picture has no object id yet, so `showMedia` starts its upload again.
    expect(next.media.entries.at(-1)?.status).toBe('uploading');
    return next;
  });
  // The reopened model has its own local file, so the name, type and bytes are compared instead of
  // the object.
  const kept = getLocalFile(reopened.media.entries.at(-1)?.item.localUri ?? '');
  expect([kept.name, kept.type, await kept.text()]).toEqual(['mountain.jpg', 'image/jpeg', '山']);
  finish({ remoteUrl: 'https://pictures.test/1', objectId: 'uploaded' });
  await vi.waitFor(() => expect(reopened.missing).toBeUndefined());

  // Undefined is a dismissed dialog and keeps the page open; `left` is the button for leaving,
  // which discards the draft.
  vi.mocked(askInConfirmDialog).mockResolvedValueOnce(undefined).mockResolvedValueOnce('left');
  expect(await reopened.leave()).toBe(false);
  expect(await reopened.leave()).toBe(true);
  // The pictures must go with the draft. Their removal may end after `leave` has resolved, hence
  // the polling.
  await vi.waitFor(() => expect(files.size).toBe(0));
  expect((await openEditor()).state.draft.title).toBe('');
});

it('uses the newest insurance offer, and sends the plan that the row shows', async () => {
  const model = await write('换来换去');
  const [group] = model.state.groups;
  // The offer is spread over the state when it arrives, so the test waits for it before it chooses
  // a plan.
  await vi.waitFor(() => expect(model.state.insuranceCanApply).toBe(true));
  model.setGroupInsurance(group?.id ?? '', {
    insurancePlanCode: InsurancePlanCode.HIGH_202304,
    requireInsurance: false,
  });
  // A new group takes over the chosen plan. It is removed again below, as it isn't complete enough
  // to publish.
  model.addGroup();
  const added = model.state.groups.at(-1);
  expect(added?.insurancePlanCode).toBe(InsurancePlanCode.HIGH_202304);
  model.removeGroup(added?.id ?? '');

  const badminton = 107;
  model.setTag(badminton);
  await vi.waitFor(() => expect(model.state.insuranceCanApply).toBe(false));
  // Each call changes the tag and starts another load, since `setTag` ignores only an unchanged
  // tag. Answers may arrive in any order; only the newest load may write its offer, and that is
  // the one for 101.
  model.setTag(101);
  model.setTag(badminton);
  model.setTag(101);
  await model.publish();
  const { items } = await peltraClient().callListCampaignsByCreatorId({
    id: club,
    keyWord: '换来换去',
    timeRange: { start: timestampFromMs(start.getTime()) },
  });
  // The chosen plan must survive the spell in which the tag allowed no insurance.
  expect(items[0]?.campaign?.insurancePlanCode).toBe(InsurancePlanCode.HIGH_202304);
});

// Each change triggers one entry of `doubts` in the view model. The price of 299 fen lies below
// that of the insurance, so the organiser would pay the difference.
it.each<[string, (model: EditorViewModel, groupId: string) => void]>([
  [
    'has an insurance that the organiser pays',
    (model, id) => model.changeGroup(id, { price: 299 }),
  ],
  [
    'was for members, but is open to all in the quick template',
    (model, id) => model.changeGroup(id, { joinLimit: CampaignJoinLimit.CLUB_MEMBER }),
  ],
  [
    'sold one ticket to each person, but sells any number in the quick template',
    (model, id) => model.changeGroup(id, { onePerPerson: true }),
  ],
  [
    'had questions, which the quick template drops',
    (model) => model.changeDraft({ questionnaireId: 'q1' }),
  ],
])('asks before it publishes a campaign that %s', async (_, change) => {
  const model = await write('先问一下');
  change(model, model.state.groups[1]?.id ?? '');
  // No answer is prepared, so the question counts as declined. `isPublishing` must be reset, or
  // the next call would return at once.
  await model.publish();
  expect(navigation.goLocation).not.toHaveBeenCalled();
  // Prepares exactly one consent: a second question in the same attempt would be declined and fail
  // the test.
  vi.mocked(showConfirmDialog).mockResolvedValueOnce('right');
  await model.publish();
  expect(navigation.goLocation).toHaveBeenCalledOnce();
});

it('publishes no group that is limited to deleted member groups', async () => {
  const model = await write('只给老队员');
  // The quick template drops limits on who may join, so only this kind can show the problem with
  // member groups.
  model.setTemplateKind('professional');
  model.setRefund({ standardRefundPolicy: 'anyTime' });
  // The loop goes on over the old array, because each `changeGroup` puts a new one into the state.
  for (const { id } of model.state.groups) model.changeGroup(id, { joinDeadline: start });
  const { id = '', name } = model.state.groups[1] ?? {};
  const joinLimit = CampaignJoinLimit.CLUB_MEMBER_GROUPS;
  model.changeGroup(id, { joinLimit, memberGroupIds: ['deleted'] });
  // The check clears the group's `memberGroupIds` before it throws, so the organiser must choose
  // again.
  await model.publish();
  expect(getToastState().toast?.text).toBe(`${name}报名范围里的分组已被删除，请重新选择`);
  expect(await countPublished('只给老队员')).toBe(0);

  const options = { clubId: club };
  const { group } = await peltraClient().callCreateClubMemberGroup({ name: '老队员' }, options);
  const { groupId = '' } = group ?? {};
  // One existing member group is enough; a deleted one beside it doesn't block publishing.
  model.changeGroup(id, { memberGroupIds: [groupId, 'deleted'] });
  await model.publish();
  expect(await countPublished('只给老队员')).toBe(1);

  // The published group can't be changed any more, so it doesn't prevent an edit.
  await peltraClient().callDeleteClubMemberGroup({ groupId }, options);
  const edit = await openEditor(await findEdit('只给老队员'));
  edit.addGroup();
  const { id: addedId = '', name: addedName } = edit.state.groups.at(-1) ?? {};
  const limit = { joinLimit, memberGroupIds: [groupId] };
  // The added group gets a headcount and a price, so that publishing gets past the check for
  // missing fields and reaches the one for member groups.
  edit.changeGroup(addedId, { headcount: 7, price: 5800, ...limit });
  await edit.publish();
  const { toast, loading } = getToastState();
  expect(toast?.text).toBe(`${addedName}报名范围里的分组已被删除，请重新选择`);
  // The loading indicator must disappear on failure too, or it would stay over the page.
  expect(loading).toBeUndefined();
  edit.changeGroup(addedId, { joinLimit: CampaignJoinLimit.ALL });
  await edit.publish();
  // One call comes from the first publication, the other from this edit.
  expect(navigation.goLocation).toHaveBeenCalledTimes(2);
});

// The second case starts in create mode. It can ask this only because `settleMode` turns the draft
// into an edit before the doubts are checked.
it.each([
  ['an edit', async (title: string) => openEditor(await publishAndEdit(title))],
  ['another try after a lost answer', publishWithoutAnswer],
])('asks before %s ends the insurance of those who have signed up', async (name, begin) => {
  const model = await begin(`越走越久${name}`);
  // Eight days are too long for the insurance. The start and title stay, so the draft still counts
  // as the same event.
  model.setTime({ start, end: new Date(start.getTime() + hours(24 * 8)) });
  // Preparing an edit has already published once, and that call must not count below.
  vi.mocked(navigation.goLocation).mockClear();
  await model.publish();
  expect(showConfirmDialog).toHaveBeenLastCalledWith(
    '发布前确认',
    expect.objectContaining({ message: expect.stringContaining('失去保障') }),
  );
  expect(navigation.goLocation).not.toHaveBeenCalled();
});

/** Requests of this method reach the backend, but the responses are lost. */
function loseAnswers(method: string): void {
  // Keeps the `fetch` of this moment, so the stub passes requests on instead of calling itself.
  const send = fetch;
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    // Waiting for the answer before throwing is what makes it lost: the backend has done the work.
    // Throwing first would mean that the request never arrived.
    const answer = await send(url, init);
    if (url.endsWith(method)) throw new TypeError('Failed to fetch');
    return answer;
  });
}

/**
 * The returned model is still in create mode with an unanswered request, while the connection
 * works again. It removes all stubbed globals, so callers must add their own afterwards.
 */
async function publishWithoutAnswer(title: string): Promise<EditorViewModel> {
  const model = await write(title);
  loseAnswers('CreateCampaignV2');
  await model.publish();
  vi.unstubAllGlobals();
  return model;
}

async function publishAndEdit(title: string) {
  await (await write(title)).publish();
  return findEdit(title);
}

/**
 * Takes the first hit, so the title must be unique. Without a hit `postId` is empty, and the
 * editor would treat it as a new campaign.
 */
async function findEdit(title: string) {
  const { items } = await peltraClient().callListCampaignsByCreatorId({ id: club, keyWord: title });
  return { postId: items[0]?.post?.id ?? '', action: 'edit' as const };
}

/**
 * Gives pairs of name and price in the backend's order. Drafts count in fen, the backend in yuan
 * as text: 7700 becomes `77` and 299 becomes `2.99`.
 */
const readGroups = async (postId: string) => {
  const { details } = await peltraClient().callListCampaignDetails({
    choice: { case: 'postId', value: postId },
  });
  return details.map(({ groupName, campaignInfo }) => [groupName, campaignInfo?.price?.value]);
};

// With `right` the published campaign takes the new price, leaving only `2.99`. With `left` it
// keeps its 68 and a second one appears at 2.99.
it.each([
  ['is a correction', 'right', ['2.99']],
  ['is published beside it', 'left', ['2.99', '68']],
] as const)('another title after an unanswered request %s', async (_, answer, prices) => {
  const title = `先发后改${answer}`;
  const model = await write(title);
  loseAnswers('CreateCampaignV2');
  await model.publish();
  model.changeDraft({ title: `${title}标题` });
  // The organiser pays for the insurance, so another question follows.
  model.changeGroup(model.state.groups[0]?.id ?? '', { price: 299 });
  // The changed title makes the model ask whether this is a correction. Without an answer it must
  // neither update nor create anything.
  await model.publish();
  expect(getToastState().toast?.text).toBe('这次的内容还没有发布');
  vi.unstubAllGlobals();
  // Two different dialogs follow: this one settles correction or new campaign, the next one
  // accepts paying for the insurance.
  vi.mocked(askInConfirmDialog).mockResolvedValueOnce(answer);
  vi.mocked(showConfirmDialog).mockResolvedValueOnce('right');
  await model.publish();
  expect(navigation.goLocation).toHaveBeenCalledOnce();
  const { items } = await peltraClient().callListCampaignsByCreatorId({ id: club, keyWord: title });
  // Sorted as text, where `2.99` comes before `68`.
  expect(items.map(({ campaign }) => campaign?.price?.value).sort()).toEqual(prices);
});

it('asks before another campaign, written over an interrupted edit, replaces the published one', async () => {
  const model = await write('改到一半');
  // The first round creates the campaign and loses the answer. The second finds it, becomes an
  // edit and loses that answer too, so the kept draft is an unanswered edit.
  for (const method of ['CreateCampaignV2', 'UpdatePost']) {
    loseAnswers(method);
    await model.publish();
    vi.unstubAllGlobals();
  }
  const reopened = await openEditor();
  expect(reopened.state).toMatchObject({ mode: 'edit', draft: { title: '改到一半' } });
  reopened.changeDraft({ title: '写成了别的' });
  // The draft is in edit mode, so without this question the other title would overwrite the
  // published campaign.
  vi.mocked(askInConfirmDialog).mockResolvedValueOnce('left');
  await reopened.publish();
  expect(await countPublished('改到一半')).toBe(1);
  expect(await countPublished('写成了别的')).toBe(1);
});

it('asks again before another campaign, written over an unanswered correction, replaces it', async () => {
  const model = await publishWithoutAnswer('写错的标题');
  model.changeDraft({ title: '改对的标题' });
  // The answers are used in order. If the repeated correction asked again, it would use up `left`
  // and create a second campaign under the corrected title.
  vi.mocked(askInConfirmDialog).mockResolvedValueOnce('right').mockResolvedValueOnce('left');
  loseAnswers('UpdatePost');
  await model.publish();
  // The same correction needs no question.
  await model.publish();
  vi.unstubAllGlobals();
  model.changeDraft({ title: '再下一场' });
  await model.publish();
  expect(await countPublished('改对的标题')).toBe(1);
  expect(await countPublished('再下一场')).toBe(1);
});

it('keeps the insurance and refund of groups that an unanswered request has published', async () => {
  const model = await write('说好的条件');
  const agreed = { leadMs: Infinity, tiers: [] };
  // Reads the groups at each call, so it also works after `changeGroup` has replaced them.
  const insure = (insurancePlanCode: InsurancePlanCode) => {
    for (const { id } of model.state.groups) {
      model.setGroupInsurance(id, { insurancePlanCode, requireInsurance: false });
    }
  };
  model.setTemplateKind('professional');
  for (const { id } of model.state.groups) {
    model.changeGroup(id, { joinDeadline: start, refundTerms: agreed });
  }
  insure(InsurancePlanCode.HIGH_202304);
  loseAnswers('CreateCampaignV2');
  await model.publish();
  vi.unstubAllGlobals();
  // These changes come after the backend has already taken the first terms, so they must not be
  // saved.
  insure(InsurancePlanCode.WITH_OUT);
  model.setRefund({ standardRefundPolicy: 'anyTime' });
  // The model finds the campaign, takes over its terms and then refuses, so that the organiser
  // learns of the difference before the next tap.
  await model.publish();
  expect(getToastState().toast?.text).toContain('不能再修改');
  await model.publish();
  expect(navigation.goLocation).toHaveBeenCalledOnce();
  // Read through a new editor, which shows what the backend holds rather than what the model
  // remembers.
  const { groups } = (await openEditor(await findEdit('说好的条件'))).state;
  expect(
    groups.map(({ insurancePlanCode, refundTerms }) => [insurancePlanCode, refundTerms]),
  ).toEqual(groups.map(() => [InsurancePlanCode.HIGH_202304, agreed]));
});

it('asks once about a correction, and names what is fixed, if the first try finds no connection', async () => {
  const model = await publishWithoutAnswer('改名又改退款');
  model.changeDraft({ title: '改了名' });
  model.setRefund({ standardRefundPolicy: 'anyTime' });
  // The calls are cleared first, because the last line counts them.
  vi.mocked(askInConfirmDialog).mockClear().mockResolvedValueOnce('right');
  const send = fetch;
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    // Finding the sent campaign still works, but loading it fails. The first try thus ends after
    // the question and before the draft becomes an edit; the remembered correction spares the
    // second try the question.
    if (url.endsWith('GetCampaign')) throw new TypeError('Failed to fetch');
    return send(url, init);
  });
  await model.publish();
  vi.unstubAllGlobals();
  expect(getToastState().toast?.text).toBe('网络连接失败');
  await model.publish();
  // The refused refund must still be named, although the try before had already got past the
  // question.
  expect(getToastState().toast?.text).toContain('不能再修改');
  await model.publish();
  expect(await countPublished('改了名')).toBe(1);
  expect(askInConfirmDialog).toHaveBeenCalledOnce();
});

it("saves an interrupted edit without a question after a colleague's new title", async () => {
  const model = await publishWithoutAnswer('同事会改名');
  loseAnswers('UpdatePost');
  // This attempt turns the draft into an edit of the found campaign, and its answer is lost.
  await model.publish();
  vi.unstubAllGlobals();
  const colleague = await openEditor(await findEdit('同事会改名'));
  colleague.changeDraft({ title: '同事改了名' });
  await colleague.publish();
  // Opened without arguments, this restores the interrupted draft rather than a fresh edit. The
  // colleague's title must be taken over and not be mistaken for another campaign.
  const reopened = await openEditor();
  reopened.changeDraft({ content: '只改正文' });
  await reopened.publish();
  const { draft } = (await openEditor(await findEdit('同事改了名'))).state;
  expect(draft.content).toBe('只改正文');
  expect(await countPublished('同事改了名')).toBe(1);
});

it('publishes once if another tab does so during a question', async () => {
  const title = '先问再发';
  const model = await write(title);
  model.changeGroup(model.state.groups[0]?.id ?? '', { price: 299 });
  model.dispose();
  await vi.waitFor(async () => expect((await openEditor()).state.draft.title).toBe(title));
  const [first, second] = [await openEditor(), await openEditor()];
  // While the first tab waits for its answer, the second publishes completely. The first question
  // uses up this implementation, so `right` is queued inside for the second tab's own question.
  vi.mocked(showConfirmDialog).mockImplementationOnce(async () => {
    vi.mocked(showConfirmDialog).mockResolvedValueOnce('right');
    await second.publish();
    return 'right';
  });
  // After the consent the model looks for a sent campaign again. It finds that of the other tab
  // and updates it instead of creating another.
  await first.publish();
  expect(navigation.goLocation).toHaveBeenCalledTimes(2);
  expect(await countPublished(title)).toBe(1);
});

it('adds no group again that was changed or renamed after a lost answer', async () => {
  const model = await publishWithoutAnswer('分组改过了');
  const editor = await openEditor(await findEdit('分组改过了'));
  // The template brings two groups, which the cast relies on.
  const [first, second] = editor.state.groups.map(({ id }) => id) as [string, string];
  editor.changeGroup(first, { headcount: 30 });
  editor.changeGroup(second, { name: '换了名字' });
  await editor.publish();
  model.changeDraft({ content: '只改正文' });
  model.changeGroup(model.state.groups[0]?.id ?? '', { price: 7700 });
  // Both groups differ from what was sent by now. They must still be matched, or they would be
  // added as a third and fourth group.
  await model.publish();
  const args = await findEdit('分组改过了');
  expect(await readGroups(args.postId)).toEqual([
    ['慢慢走', '77'],
    ['换了名字', '68'],
  ]);
  expect((await openEditor(args)).state.draft.content).toBe('只改正文');
});

it('publishes a draft again if its campaign was called off after a lost answer', async () => {
  const model = await publishWithoutAnswer('取消了重发');
  const { postId } = await findEdit('取消了重发');
  const { campaign } = await loadCampaignSource(postId);
  // The campaign was created, but is closed before the next try, so the draft can't become an edit
  // of it.
  await peltraClient().callCloseCampaign({ campaignId: campaign.id });
  await model.publish();
  expect(navigation.goLocation).toHaveBeenCalledOnce();
  // The list still contains the campaign that was called off, hence two.
  expect(await countPublished('取消了重发')).toBe(2);
});

it('a copy of a campaign whose response was lost is that campaign', async () => {
  const model = await publishWithoutAnswer('再来一次');
  const { postId } = await findEdit('再来一次');
  const known = await readGroups(postId);
  await model.applyTemplate(postId);
  model.setTemplateKind('easily');
  // The template cleared the times. `onDay(0)` is the slot that `write` chose, which makes the
  // copy the same event again.
  model.setTime(onDay(0));
  await model.publish();
  expect(getToastState().toast?.text).toContain('不能再修改');
  await model.publish();
  expect(navigation.goLocation).toHaveBeenCalledOnce();
  expect(await countPublished('再来一次')).toBe(1);
  expect(await readGroups(postId)).toEqual(known);
});

it.each([
  [
    'at another place',
    { location: { name: '西馆', address: '', latitude: 30.2, longitude: 120.1 } },
  ],
  ['with another text, if the organiser wants it', { content: '另一场' }],
])('publishes the same event %s, also after a failed try', async (place, changes) => {
  const title = `两场${place}`;
  await (await write(title)).publish();
  const model = await write(title);
  model.changeDraft(changes);
  const send = fetch;
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    // Unlike in `loseAnswers`, this request never reaches the backend. The similar campaign
    // published before must not be taken for its result.
    if (url.endsWith('CreateCampaignV2')) throw new TypeError('Failed to fetch');
    return send(url, init);
  });
  await model.publish();
  vi.unstubAllGlobals();
  const reopened = await openEditor();
  expect(reopened.state.draft).toMatchObject({ title, ...changes });
  // Another place tells the events apart without help. Another text could be a correction, so
  // there the model asks.
  if ('content' in changes) vi.mocked(askInConfirmDialog).mockResolvedValueOnce('left');
  await reopened.publish();
  expect(await countPublished(title)).toBe(2);
});

it.each([
  ['arrives late', true],
  ['never arrives', false],
])('publishes a draft of two tabs once when the first request %s', async (_, arrives) => {
  const title = `两个标签页${arrives}`;
  const first = await write(title);
  // Changes are stored with a delay, so the other tabs may open only once the draft is there.
  await vi.waitFor(async () => expect((await openEditor()).state.draft.title).toBe(title));
  const groupNames = first.state.groups.map(({ name }) => name);
  const [second, forgotten] = [await openEditor(), await openEditor()];
  const send = fetch;
  let answer: Promise<unknown> | undefined;
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    // Only the first create request is held back. Once `answer` is set, the second tab's request
    // passes through.
    if (answer || !url.endsWith('CreateCampaignV2')) return send(url, init);
    answer = second.publish();
    // A plain delay instead of waiting for `answer`: the second tab may itself be waiting for the
    // outcome of this request.
    await new Promise((resolve) => setTimeout(resolve, 500));
    if (!arrives) throw new TypeError('Failed to fetch');
    return send(url, init);
  });
  await first.publish();
  await answer;
  // The first tab's request was lost for good, so its next try must find the campaign of the
  // second tab.
  if (!arrives) await first.publish();
  expect(navigation.goLocation).toHaveBeenCalledTimes(2);
  const { items } = await peltraClient().callListCampaignsByCreatorId({ id: club, keyWord: title });
  expect(items).toHaveLength(1);
  const groups = await readGroups(items[0]?.post?.id ?? '');
  expect(groups.map(([name]) => name)).toEqual(groupNames);

  // This tab still holds the old draft in create mode. With another title it must ask, and `left`
  // must leave the published campaign alone.
  forgotten.changeDraft({ title: `下周的${arrives}` });
  vi.mocked(askInConfirmDialog).mockResolvedValueOnce('left');
  await forgotten.publish();
  expect(await countPublished(title)).toBe(1);
  expect(await countPublished(`下周的${arrives}`)).toBe(1);
});

it('saves the changes of two organisers once, also after a lost response', async () => {
  const args = await publishAndEdit('两个人同时改');
  const [first, second] = [await openEditor(args), await openEditor(args)];
  const later = new Date(start.getTime() + days(2));
  second.setTime({ start: later, end: new Date(later.getTime() + hours(3)) });
  await second.publish();

  // Read after the second organiser has saved, so it holds the groups that the first one's changes
  // are added to.
  const known = await readGroups(args.postId);
  first.changeDraft({ title: '两个人同时改好了' });
  first.addGroup();
  const added = first.state.groups.at(-1)?.id ?? '';
  first.changeGroup(added, { headcount: 7, price: 1000 });
  loseAnswers('UpdatePost');
  await first.publish();
  vi.unstubAllGlobals();
  // The group already exists with 10 yuan from the lost request. It must be recognised despite the
  // new price, and end as one group at 15.
  first.changeGroup(added, { price: 1500 });
  await first.publish();

  expect(await readGroups(args.postId)).toEqual([...known, ['第三组', '15']]);
  const { draft } = (await openEditor(args)).state;
  expect(draft).toMatchObject({ title: '两个人同时改好了', start: later });
});

/**
 * A slot of three hours that begins the given number of days after `start`.
 */
const onDay = (count: number) => {
  const time = new Date(start.getTime() + days(count));
  return { start: time, end: new Date(time.getTime() + hours(3)) };
};

it("continues an interrupted edit, keeps another organiser's changes, and asks about the same field", async () => {
  const args = await publishAndEdit('两个人在改');
  const interrupted = await openEditor(args);
  const { id = '', headcount = 0 } = interrupted.state.groups[0] ?? {};
  interrupted.changeDraft({ content: '改了一半' });
  interrupted.setTime(onDay(1));
  interrupted.changeGroup(id, { headcount: headcount + 1 });
  interrupted.dispose();
  // Checks at each reopening that the kept text and time win over the published ones.
  const reopen = async () => {
    const editor = await openEditor(args);
    expect(editor.state.draft).toMatchObject({ content: '改了一半', ...onDay(1) });
    return editor;
  };
  const readFirst = async () => (await reopen()).state.groups[0];
  await vi.waitFor(async () =>
    expect(await readFirst()).toMatchObject({ headcount: headcount + 1 }),
  );

  const published = readCampaign(await loadCampaignSource(args.postId), 'edit', new Date());
  const groups = published.groups.map((group) => ({ ...group, price: 7700 }));
  const draft = { ...published.draft, ...onDay(2) };
  // An edit by somebody else: the published campaign with another price and time. It is sent
  // directly, so the kept draft of the interrupted edit stays untouched.
  const elsewhere = { ...interrupted.state, ...published, published, draft, groups };
  const pictures = published.loadedMedia.map(({ objectId }) => objectId);
  await peltraClient().callUpdatePost(buildUpdateRequest(elsewhere, pictures));
  // Both changes to one group survive, because they concern different fields.
  expect(await readFirst()).toMatchObject({ headcount: headcount + 1, price: 7700 });

  const reopened = await reopen();
  await reopened.publish();
  // Here both sides changed the time, to day 1 and day 2, so the first tap only warns. After it
  // the published state counts as known, and the second tap saves day 1.
  expect(getToastState().toast?.text).toBe('活动时间刚被别人改过，再点一次就以你的为准');
  await reopened.publish();
  const saved = readCampaign(await loadCampaignSource(args.postId), 'edit', new Date());
  expect(saved.draft).toMatchObject(onDay(1));
  expect(saved.groups[0]).toMatchObject({ price: 7700 });
});

it('keeps a deleted group that somebody has joined meanwhile', async () => {
  const args = await publishAndEdit('有人刚报名');
  const known = await readGroups(args.postId);
  const editor = await openEditor(args);
  // The id of a published group is its campaign id, so the guest can join with it.
  const { id: campaignId = '', name = '' } = editor.state.groups[1] ?? {};
  editor.removeGroup(campaignId);
  editor.changeDraft({ content: '少一组' });
  const guest = await sandbox.enterAs('13800000002');
  await guest.callJoinCampaign({ campaignId, ticket: { count: 1 } });
  // The removed group returns to the draft before the error is shown, so the second tap saves the
  // text and keeps the group.
  await editor.publish();
  expect(getToastState().toast?.text).toBe(`${name}已有人报名，不能删除`);
  await editor.publish();
  expect(await readGroups(args.postId)).toEqual(known);
  expect((await openEditor(args)).state.draft.content).toBe('少一组');
});

it('names a deleted group without a name that somebody has joined meanwhile', async () => {
  const model = await write('有人报了唯一的组');
  const [other, only] = model.state.groups.map(({ id }) => id) as [string, string];
  model.removeGroup(other);
  model.changeGroup(only, { name: '' });
  await model.publish();
  const args = await findEdit('有人报了唯一的组');
  const editor = await openEditor(args);
  const { id: campaignId = '' } = editor.state.groups[0] ?? {};
  // Comes before the removal, because `removeGroup` keeps the last group.
  editor.addGroup();
  editor.removeGroup(campaignId);
  editor.changeGroup(editor.state.groups[0]?.id ?? '', { headcount: 5, price: 7700 });
  const guest = await sandbox.enterAs('13800000002');
  await guest.callJoinCampaign({ campaignId, ticket: { count: 1 } });
  await editor.publish();
  // Without a name of its own, the group is called by its position.
  expect(getToastState().toast?.text).toBe('第一组已有人报名，不能删除');
  await editor.publish();
  expect((await readGroups(args.postId)).map(([name]) => name)).toEqual(['第一组', '第二组']);
});

it('names a changed group that another organiser has deleted meanwhile', async () => {
  const args = await publishAndEdit('别人删了一组');
  const [editor, other] = [await openEditor(args), await openEditor(args)];
  const { id = '', name = '' } = editor.state.groups[1] ?? {};
  editor.changeGroup(id, { price: 7700 });
  editor.changeDraft({ content: '二组涨价' });
  // The other organiser deletes the very group whose price was changed here, so that change has
  // nowhere to go.
  other.removeGroup(id);
  await other.publish();
  await editor.publish();
  expect(getToastState().toast?.text).toBe(`${name}刚被别人删除，再点一次就保存其他内容`);
  await editor.publish();
  // The second tap must not bring the deleted group back, but still saves the text.
  expect(await readGroups(args.postId)).toHaveLength(1);
  expect((await openEditor(args)).state.draft.content).toBe('二组涨价');
});
