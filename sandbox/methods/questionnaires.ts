/*
 * Lets organisers create questionnaires, participants fill them in, and club staff read the
 * answers. A questionnaire holds the questions; the answers are kept apart, in an answer sheet
 * stored under the id of the participation. Before a sheet is read or written, `findParticipation`
 * confirms that the participation belongs to a campaign with this questionnaire, and then the
 * caller is checked as participant or staff. Input goes through `readQuestion` or `readAnswer`,
 * which throw on bad values, so a request is stored as a whole or not at all.
 */
import { randomUUID } from 'node:crypto';
import type { MessageInitShape } from '@bufbuild/protobuf';
import {
  type QuestionnaireField,
  type QuestionnaireFieldSchema,
  QuestionnaireService,
} from '#/proto/gen/questionnaire_pb';
import { countCharacters } from '#/widgets/input/fitInsertion';
import { ApiError, type Call } from '../call.ts';
import { implement } from '../rpc.ts';
import { runsAnyClub } from '../rules/clubs.ts';
import type { Participation } from '../world/orders.ts';
import {
  type AnswerSheet,
  type Question,
  type Questionnaire,
  questionnaireTemplates,
} from '../world/questionnaires.ts';
import { findCampaign, findPost } from './campaignState.ts';
import { checkIsStaff } from './clubs.ts';

const maxPictures = 9;
const maxAnswerLength = 100;
const maxQuestionLength = 50;
const maxChoices = 7;
/**
 * Also replaces an answer that is missing. For a picture question, `describeField` treats this
 * string as no pictures.
 */
const masked = '******';

function findQuestionnaire(id: string, { database }: Call): Questionnaire {
  const questionnaire = database.questionnaires.get(id);
  if (!questionnaire) throw new ApiError(404, 'QUESTIONNAIRE_NOT_FOUND', '没有找到这份问卷');
  return questionnaire;
}

/** Throws unless the campaign of the participation asks these questions. */
function findParticipation(id: string, questionnaire: Questionnaire, call: Call) {
  const participation = call.database.participations.get(id);
  // An unknown participation leaves `post` undefined, so the comparison below fails and gives the
  // same error as a participation with other questions.
  const post = participation && findPost(findCampaign(participation.campaignId, call).postId, call);
  if (post?.questionnaireId !== questionnaire.id) {
    throw new ApiError(404, 'PARTICIPATION_NOT_FOUND', '没有找到这次报名');
  }
  // The cast holds because a post was found, and that takes a participation.
  return { participation: participation as Participation, clubId: post.clubId };
}

/**
 * Two different refusals: 404 if the participation doesn't fit the questionnaire, 403 if it fits
 * but belongs to someone else.
 */
function findOwnParticipation(id: string, questionnaire: Questionnaire, call: Call): Participation {
  const { participation } = findParticipation(id, questionnaire, call);
  if (participation.personId !== call.person.id) {
    throw new ApiError(403, 'NOT_YOUR_PARTICIPATION', '只能填写自己的报名信息');
  }
  return participation;
}

function describeQuestionnaire(
  { id, questions }: Questionnaire,
  sheet: AnswerSheet | undefined,
  call: Call,
) {
  // Without a sheet, each question is described with an empty answer.
  return {
    id,
    fields: questions.map((question) => describeField(question, sheet?.answers[question.id], call)),
  };
}

function describeField(
  { id, kind, text, choices, isSensitive = false, isOfficial = false }: Question,
  answer: string | string[] = [],
  call: Call,
): MessageInitShape<typeof QuestionnaireFieldSchema> {
  const field = { questionId: id, sensitive: isSensitive, official: isOfficial };
  const question = { id: `${id}-${kind}`, question: text };
  // The answer is a string for text and choice questions and a list of upload ids for pictures.
  // The default `[]` reads as empty in both cases: `written` becomes an empty string and
  // `pictureIds` an empty list.
  const written = typeof answer === 'string' ? answer : '';
  if (kind === 'text') {
    return { ...field, choice: { case: 'text', value: { ...question, answer: written } } };
  }
  if (kind === 'singleChoice') {
    const value = { ...question, choices, answer: written };
    return { ...field, choice: { case: 'singleChoice', value } };
  }
  const pictureIds = typeof answer === 'string' ? [] : answer;
  const answerImages = pictureIds.map((pictureId) => describeUpload(pictureId, call));
  return { ...field, choice: { case: 'imageQuestion', value: { ...question, answerImages } } };
}

function describeUpload(id: string, call: Call) {
  // An id without an upload record gives a size of 0 by 0 and no content type, but still a URL.
  const { contentType, width = 0, height = 0 } = call.database.uploads.get(id) ?? {};
  const url = call.link(`/objects/${id}`);
  const value = { widthPx: width, heightPx: height, thumbnailUrl: url };
  return { id, contentType, url, choice: { case: 'imageInfo' as const, value } };
}

const maskAnswers = (
  { questions }: Questionnaire,
  sheet: AnswerSheet,
  shownQuestions: readonly string[],
): AnswerSheet => ({
  ...sheet,
  answers: Object.fromEntries(
    questions.map(({ id, isSensitive }) => {
      // Staff see a sensitive answer only if they ask for that question by its id. The sheet
      // returned is a new object, so the stored answers keep their values.
      const isHidden = isSensitive && !shownQuestions.includes(id);
      return [id, isHidden ? masked : (sheet.answers[id] ?? '')];
    }),
  ),
});

/** Throws for answers that the app wouldn't send. */
function readAnswer(
  { kind, text, choices = [] }: Question,
  choice: QuestionnaireField['choice'] | undefined,
  { database, person }: Call,
): string | string[] {
  // Returns the error instead of throwing it, so the `throw` stands at each check and the compiler
  // knows that the code ends there.
  const refuse = (message: string) => new ApiError(400, 'BAD_ANSWER', message);
  if (kind === 'text') {
    // An answer of the wrong type is treated like none at all and refused as empty. The length is
    // checked after trimming, in code points.
    const answer = choice?.case === 'text' ? choice.value.answer.trim() : '';
    if (!answer) throw refuse(`请填写${text}`);
    if ([...answer].length > maxAnswerLength) throw refuse(`最多填写${maxAnswerLength}个字`);
    return answer;
  }
  if (kind === 'singleChoice') {
    const answer = choice?.case === 'singleChoice' ? choice.value.answer : '';
    // The answer has to match one of the question's own choices exactly, without trimming.
    if (!choices.includes(answer)) throw refuse(`请选择${text}`);
    return answer;
  }
  const pictures = choice?.case === 'imageQuestion' ? choice.value.answerImages : [];
  if (pictures.length === 0) throw refuse(`请${text}`);
  if (pictures.length > maxPictures) throw refuse(`最多上传${maxPictures}张图片`);
  // Just the ids are kept. URL and size are read from the upload record when the answer is shown,
  // so what the client sent for them has no effect.
  return pictures.map(({ id }) => {
    const upload = database.uploads.get(id);
    if (!upload?.isStored || upload.ownerId !== person.id)
      throw refuse('图片还没有上传，请重新选择');
    return id;
  });
}

function readQuestion({
  choice,
  sensitive: isSensitive,
  official: isOfficial,
}: QuestionnaireField): Omit<Question, 'id'> {
  // Runs before the type is looked at, so a field with no `choice` set fails here as an empty
  // question and doesn't reach the pictures case below.
  const question = { text: readWords(choice.value?.question), isSensitive, isOfficial };
  if (choice.case === 'text') return { ...question, kind: 'text' };
  if (choice.case !== 'singleChoice') return { ...question, kind: 'pictures' };
  // `map` also passes an index, which `readWords` ignores as it takes one parameter.
  const choices = choice.value.choices.map(readWords);
  if (choices.length < 2 || choices.length > maxChoices) {
    throw refuseQuestion(`选项需要 2 到 ${maxChoices} 个`);
  }
  // Compared after trimming, so `A` and `A` with a space behind it count as the same choice.
  if (new Set(choices).size < choices.length) throw refuseQuestion('选项不能重复');
  return { ...question, kind: 'singleChoice', choices };
}

/**
 * The default covers a missing value, which is refused like a blank one. The limit applies to the
 * trimmed words, and these are what gets stored.
 */
function readWords(text = ''): string {
  const words = text.trim();
  if (!words) throw refuseQuestion('问题和选项不能为空');
  if (countCharacters(words) > maxQuestionLength) {
    throw refuseQuestion(`问题和选项最多${maxQuestionLength}个字`);
  }
  return words;
}

const refuseQuestion = (message: string) => new ApiError(400, 'BAD_QUESTION', message);

export const questionnaireMethods = implement(QuestionnaireService, {
  // Templates are described without a sheet, so their answers are empty. `tagId` and `name` are
  // split off because they describe the tag, not the questionnaire.
  listQuestionnaireTemplates: (_, call) => ({
    questionnaire: questionnaireTemplates.map(({ tagId, name, ...template }) => ({
      ...describeQuestionnaire(template, undefined, call),
      tagId,
      tag: { id: tagId, name },
    })),
  }),

  /** Always creates a new one: questions that people have answered must not change. */
  createQuestionnaire({ questionnaire }, { database, person }) {
    if (!runsAnyClub(database, person.id)) {
      throw new ApiError(403, 'NOT_AN_ORGANISER', '只有俱乐部的主理人和管理员可以创建问卷');
    }
    const questionnaireId = `questionnaire-${randomUUID()}`;
    // Question ids build on the questionnaire's id and count from 1, so they differ between
    // questionnaires. One bad question throws here, before anything is stored.
    const questions = (questionnaire?.fields ?? []).map((field, index) => ({
      ...readQuestion(field),
      id: `${questionnaireId}-${index + 1}`,
    }));
    if (questions.length === 0) throw refuseQuestion('问卷里还没有问题');
    database.questionnaires.put({ id: questionnaireId, questions });
    return { questionnaireId };
  },

  getQuestionnaire({ questionnaireId, choice }, call) {
    const questionnaire = findQuestionnaire(questionnaireId, call);
    const { answerSheets } = call.database;
    if (choice.case === 'clubQueryView') {
      const { participantId, sensitiveQuestions } = choice.value;
      // The club is taken from the participation, not from the request, so staff of another club
      // can't read the sheet.
      checkIsStaff(findParticipation(participantId, questionnaire, call).clubId, call);
      const sheet = answerSheets.get(participantId);
      const shown = sheet && maskAnswers(questionnaire, sheet, sensitiveQuestions);
      return {
        questionnaire: describeQuestionnaire(questionnaire, shown, call),
        isFilled: sheet !== undefined,
      };
    }
    // Anyone may read the questions before they order.
    const participantId = choice.case === 'participantView' ? choice.value.participantId : '';
    // Without a participant id, the questions come back blank and `isFilled` is false.
    const sheet = participantId
      ? answerSheets.get(findOwnParticipation(participantId, questionnaire, call).id)
      : undefined;
    return {
      questionnaire: describeQuestionnaire(questionnaire, sheet, call),
      isFilled: sheet !== undefined,
    };
  },

  updateQuestionnaireOfParticipant({ questionnaire: answered, participantId }, call) {
    const questionnaire = findQuestionnaire(answered?.id ?? '', call);
    const { id } = findOwnParticipation(participantId, questionnaire, call);
    // Goes through the stored questions, not the fields sent: a question left out is refused as
    // unanswered, and a field with an unknown id is ignored.
    const answers = questionnaire.questions.map((question) => {
      const field = answered?.fields.find(({ questionId }) => questionId === question.id);
      return [question.id, readAnswer(question, field?.choice, call)];
    });
    // Reached once all answers have been accepted, so a refused request leaves the earlier sheet
    // in place. The id is that of the participation, which `getQuestionnaire` uses to find the
    // sheet.
    call.database.answerSheets.put({ id, answers: Object.fromEntries(answers) });
    return {};
  },
});
