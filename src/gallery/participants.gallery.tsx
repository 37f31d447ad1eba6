/*
 * Shows the participant list, questionnaire answers and the call sheet with hand-made protobuf
 * messages. The list and answers draw directly from constants, whereas the call sheet opens on a
 * press and needs a sandbox login first.
 */
import { create } from '@bufbuild/protobuf';
import { ParticipantList, ParticipantListSkeleton } from '#/post/participants/ParticipantList';
import { ParticipantsViewModel } from '#/post/participants/ParticipantsViewModel';
import { showPrivacyCallSheet } from '#/post/participants/PrivacyCallSheet';
import { PostSchema } from '#/proto/gen/peltra/campaign_pb';
import { GenderOfPeltra, UserBaseProfileSchema } from '#/proto/gen/peltra/person_pb';
import { QuestionnaireFieldSchema } from '#/proto/gen/questionnaire_pb';
import { AnswerList } from '#/questionnaire/shared/ParticipantAnswers';
import { PillButton } from '#/widgets/controls/PillButton';
import { pictures } from './samples';
import { logInToSandbox } from './sandboxSession';

/**
 * The order of the array decides who is known and who is stranger. The cast to never lets each
 * message fit any field type below, so the compiler won't notice a wrong shape. The second person
 * has no nickname or picture, which tests the fallbacks.
 */
const [known, stranger] = [
  { id: 'u1', nickname: '名字特别特别长的一位徒步爱好者', avatarUrl: pictures.face },
  { id: 'u2', gender: GenderOfPeltra.GENDER_MALE },
].map((person) => create(UserBaseProfileSchema, person)) as [never, never];

const model = new ParticipantsViewModel('c1', create(PostSchema, { questionnaireId: 'q1' }));
const more = { participantId: '', info: '走过四季，走过山川，走过每一条没有名字的小路' };
/**
 * The stranger's empty info must come after the spread of more, or the long text would replace it.
 */
const people = {
  items: [
    { user: known, ticketNumber: 3, ...more, isInsured: true, isCheckedIn: true },
    { user: stranger, ticketNumber: 1, ...more, info: '', isInsured: false, isCheckedIn: false },
  ],
  waiting: [stranger],
};

const question = '过去一年里，有没有医生建议你不要参加剧烈运动？';
const answer = '没有，不过膝盖受过伤，下山的时候会走得慢一点';
/**
 * The const assertions keep each case a literal type, which create needs to match it with its
 * value. The contact answer is already masked in the data.
 */
const fields = [
  { questionId: 'level', choice: { case: 'text' as const, value: { question, answer } } },
  {
    questionId: 'contact',
    sensitive: true,
    choice: { case: 'text' as const, value: { question: '紧急联系人', answer: '******' } },
  },
  {
    questionId: 'gear',
    choice: {
      case: 'imageQuestion' as const,
      value: { question: '上传装备照片', answerImages: [{ id: '1', url: pictures.face }] },
    },
  },
].map((field) => create(QuestionnaireFieldSchema, field));

/**
 * The sheet waits for the login; if the login rejects, the sheet is not opened.
 */
async function call() {
  await logInToSandbox();
  await showPrivacyCallSheet({ userId: 'u1', campaignId: 'c1', clubId: '' });
}

export const examples = {
  ParticipantList: <ParticipantList people={people} model={model} />,
  'ParticipantList without anybody': (
    <ParticipantList people={{ items: [], waiting: [] }} model={model} />
  ),
  ParticipantListSkeleton: <ParticipantListSkeleton />,
  AnswerList: <AnswerList fields={fields} revealedIds={[]} onReveal={() => {}} />,
  showPrivacyCallSheet: (
    <PillButton size="small" onClick={call}>
      拨打电话
    </PillButton>
  ),
};
