/*
 * Checks who may manage the participants of a campaign and what managing does, against a running
 * sandbox. Each person logs in to a session of their own, so a test can act as the organiser and
 * read the result as the participant. The tests share one sandbox and one campaign.
 */
import { expect, test } from 'vitest';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { QuestionnaireService } from '#/proto/gen/questionnaire_pb';
import { clientOf, logIn } from './testClient.ts';
import { provideSandbox } from './testSandbox.ts';

/** The first two take part in the badminton evening; the boss of its club is not among them. */
const [member, friend, organiser] = ['13800000002', '13800000003', '13957100033'] as const;
const campaignId = 'on-board-1';

const sandbox = provideSandbox();

async function enterAs(cellphone: string) {
  const { sessionId } = await logIn(sandbox.url, cellphone);
  const peltra = clientOf(sandbox.url, PeltraService, sessionId);
  const { base } = await peltra.callGetProfileV2();
  const questions = clientOf(sandbox.url, QuestionnaireService, sessionId);
  // Without a profile the id is empty, which would name no participant.
  return { peltra, questions, userId: base?.id ?? '' };
}

const exportOf = (postId: string) => ({
  questionnaireId: 'questionnaire-badminton',
  choice: { case: 'post' as const, value: { postId } },
});

test('only managers of the club manage the participants of its campaigns', async () => {
  const { peltra, questions } = await enterAs(member);
  const { userId } = await enterAs(friend);
  const target = { campaignId, userId };
  // The attempts are functions, so each request starts only when its turn comes and no rejection
  // is left unhandled.
  for (const attempt of [
    () => peltra.callListCampaignParticipants({ campaignId }),
    () => peltra.callKickParticipant(target),
    () => peltra.callNotifyToSignIn(target),
    () => peltra.callBindPrivacyNumber(target),
    () => questions.callExportQuestionnaire(exportOf('on-board')),
  ]) {
    await expect(attempt()).rejects.toMatchObject({ status: 403 });
  }
});

test('an organiser reminds, calls and removes a participant, who gets a notice', async () => {
  const staff = await enterAs(organiser);
  const { peltra, userId } = await enterAs(member);
  const target = { campaignId, userId };
  // Read afresh at each call, with the newest record first.
  const readLatest = async () => (await peltra.callListParticipatedRecords()).records[0];

  await staff.peltra.callNotifyToSignIn(target);
  expect(await readLatest()).toMatchObject({ title: '主理人提醒你验票' });
  const { privacyNumber } = await staff.peltra.callBindPrivacyNumber(target);
  expect(privacyNumber).toMatch(/^170\d{8}$/);

  // One character more than the 40 allowed. The refusal must leave the participant in place, as
  // the next call still removes them.
  const tooLong = { ...target, reason: '长'.repeat(41) };
  await expect(staff.peltra.callKickParticipant(tooLong)).rejects.toMatchObject({ status: 400 });
  // Each family is one visible character but 8 UTF-16 units: three emoji of 2 and two joiners. The
  // 40 of them have a length of 320 and still pass, so the limit counts what a person sees.
  await staff.peltra.callKickParticipant({ ...target, reason: '👨‍👩‍👧'.repeat(40) });
  expect(await readLatest()).toMatchObject({
    title: '已被移出活动',
    content: '费用已退回 ¥45.00',
    refundInfo: { reason: '👨‍👩‍👧'.repeat(40) },
  });
  const { participants } = await staff.peltra.callListCampaignParticipants({ campaignId });
  expect(participants.map(({ user }) => user?.id)).not.toContain(userId);
  // The same call succeeded before the removal; now the target is no longer a participant.
  await expect(staff.peltra.callBindPrivacyNumber(target)).rejects.toMatchObject({ status: 404 });
});

test('the answers of a campaign are exported as a spreadsheet, those of another one are not', async () => {
  const { questions } = await enterAs(organiser);
  const { data } = await questions.callExportQuestionnaire(exportOf('on-board'));
  const file = Buffer.from(data);
  // A spreadsheet of this kind is a ZIP archive, and these four bytes open its first entry.
  expect(file.subarray(0, 4).toString()).toBe('PK\x03\x04');
  // The texts can be found in the raw bytes only while the archive stores its entries
  // uncompressed.
  for (const text of ['你的水平？', '苏禾']) expect(file.includes(text)).toBe(true);
  // The questionnaire is the same and the organiser may export it, so the refusal comes from the
  // other post.
  const other = questions.callExportQuestionnaire(exportOf('badminton'));
  await expect(other).rejects.toMatchObject({ status: 404 });
});
