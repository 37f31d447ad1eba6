/*
 * Provides the questionnaires of the sandbox and the templates from which new ones can be made.
 * Both are written as lists of questions without ids, which are added from the position when the
 * final objects are built. Questionnaires are created anew on each call, while the templates are
 * built once, when the module loads, with names and tags taken from the activities.
 */
import { activities, type Theme } from './activities.ts';

export interface Question {
  /** Unique among all questionnaires. */
  id: string;
  /**
   * Decides the form of the answer in a sheet: a text, the choice, or a list of picture ids.
   */
  kind: 'text' | 'singleChoice' | 'pictures';
  text: string;
  /** At least two for a single choice. */
  choices?: string[];
  /** The answer is hidden until the organiser asks for it. */
  isSensitive?: boolean;
  /** The platform's own question. Organisers can't change its text. */
  isOfficial?: boolean;
}

/** An organiser's questions for all participants. */
export interface Questionnaire {
  id: string;
  questions: Question[];
}

/** The answers of one participation. */
export interface AnswerSheet {
  /** The id of the participation. */
  id: string;
  /** By question id: a text, the choice, or the ids of pictures. */
  answers: Record<string, string | string[]>;
}

/**
 * Checked with satisfies instead of a type annotation, so that the keys stay known and
 * QuestionnaireName can be derived from them.
 */
const questionnaires = {
  stream: [
    { kind: 'text', text: '紧急联系人的姓名和电话', isSensitive: true },
    {
      kind: 'singleChoice',
      text: '你会游泳吗？',
      choices: ['不会，看到深水会紧张', '会一点，能漂着不沉', '能连续游 200 米以上'],
    },
    { kind: 'text', text: '身高和鞋码，用来准备湿衣和溯溪鞋' },
    {
      kind: 'singleChoice',
      text: '过去一年里，医生有没有劝你别做剧烈运动，或者你有心脏病、哮喘、癫痫、近期手术这些情况？',
      choices: [
        '没有',
        '有，但医生同意我参加这次活动，我会带好自己的药，出发前单独和教练说明',
        '不确定，想先和教练聊一聊',
      ],
    },
    { kind: 'pictures', text: '上传一张你的速干衣或泳衣照片，教练看看够不够保暖' },
  ],
  camp: [
    { kind: 'text', text: '忌口或过敏的食物' },
    {
      kind: 'singleChoice',
      text: '帐篷怎么安排？',
      choices: ['和同行的朋友一顶', '和同性队友拼一顶', '自己一顶'],
    },
    { kind: 'pictures', text: '上传装备照片，领队帮你看看还缺什么' },
  ],
  badminton: [
    {
      kind: 'singleChoice',
      text: '你的水平？',
      choices: ['刚学会发球', '能打几个来回', '校队水平'],
    },
    { kind: 'text', text: '想和谁分在一组', isSensitive: true },
    { kind: 'pictures', text: '拍一下球鞋的鞋底，黑色鞋底不能进场' },
  ],
} satisfies Record<string, Omit<Question, 'id'>[]>;

export type QuestionnaireName = keyof typeof questionnaires;

/**
 * Use this to refer to a questionnaire from elsewhere, so that the link matches the created id:
 * camp gives questionnaire-camp.
 */
export const questionnaireIdOf = (name: QuestionnaireName) => `questionnaire-${name}`;

/**
 * The ids count from 1, so the first question of camp is camp-1. Answers are stored by these ids:
 * inserting a question before others shifts them, and old answers would then belong to the wrong
 * question. Add new ones at the end. The copies are shallow, so the arrays of choices are shared
 * between calls.
 */
export const createQuestionnaires = (): Questionnaire[] =>
  (Object.keys(questionnaires) as QuestionnaireName[]).map((name) => ({
    id: questionnaireIdOf(name),
    questions: questionnaires[name].map((question, index) => ({
      ...question,
      id: `${name}-${index + 1}`,
    })),
  }));

/** A template for new questionnaires. */
export interface QuestionnaireTemplate extends Questionnaire {
  /**
   * 0 if no activity has the template's theme.
   */
  tagId: number;
  /** Empty for the template for all activities. */
  name: string;
}

const healthQuestion: Omit<Question, 'id'> = {
  kind: 'singleChoice',
  text: '有没有领队需要提前知道的健康情况？',
  choices: ['没有', '有，出发前单独和领队说明', '不确定，想先聊一聊'],
  isSensitive: true,
  isOfficial: true,
};
const contactQuestion: Omit<Question, 'id'> = {
  kind: 'text',
  text: '紧急联系人的姓名和电话',
  isSensitive: true,
  isOfficial: true,
};

/**
 * An undefined theme marks the template for all activities. The official questions are shared
 * between entries, but each use gets its own id. An empty list is allowed and gives a template
 * without questions, as for citywalk.
 */
const templates: [Theme | undefined, Omit<Question, 'id'>[]][] = [
  [undefined, [contactQuestion, healthQuestion, { kind: 'text', text: '有什么想对领队说的' }]],
  [
    'camping',
    [
      contactQuestion,
      { kind: 'text', text: '忌口或过敏的食物' },
      {
        kind: 'singleChoice',
        text: '帐篷怎么安排？',
        choices: ['和同行的朋友一顶', '和同性队友拼一顶', '自己一顶'],
      },
      { kind: 'pictures', text: '上传装备照片' },
    ],
  ],
  [
    'stream',
    [
      contactQuestion,
      healthQuestion,
      { kind: 'singleChoice', text: '你会游泳吗？', choices: ['不会', '会一点', '会'] },
      { kind: 'text', text: '身高和鞋码' },
    ],
  ],
  ['cycling', [contactQuestion, { kind: 'pictures', text: '上传车辆照片' }]],
  ['citywalk', []],
];

export const questionnaireTemplates: readonly QuestionnaireTemplate[] = templates.map(
  ([theme, questions]) => {
    // The prefix keeps question ids apart from those of the questionnaires: template-stream-1
    // here, stream-1 there.
    const id = `template-${theme ?? 'any'}`;
    const activity = activities.find((candidate) => candidate.theme === theme);
    return {
      id,
      tagId: activity?.tagId ?? 0,
      name: activity?.name ?? '',
      questions: questions.map((question, index) => ({ ...question, id: `${id}-${index + 1}` })),
    };
  },
);
