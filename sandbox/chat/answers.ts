/*
 * Chooses what a simulated person replies in a chat. Texts are matched against the subjects from
 * top to bottom, other kinds of message have short lists of their own, and at regular turns a
 * goodbye replaces both. The caller supplies the turn and the source of randomness, so nothing is
 * remembered here between calls.
 */
import type { MessageContent } from '#/platform/chat/chatTypes';
import type { Random } from '../random.ts';

/** Answers by subject. The first match counts. */
const subjects: readonly [about: RegExp, answers: readonly string[]][] = [
  [/谢谢|感谢|多谢|辛苦|thx/i, ['不客气～', '客气啥，山上见', '小事小事😄']],
  [/再见|拜拜|晚安|回见|先忙/, ['拜拜，路上小心👋', '晚安，早点休息', '回头聊～']],
  [
    /多少钱|费用|价格|贵|免费|怎么收|AA/i,
    ['费用在活动页写着，包含领队和保险，没有别的开销', '不贵，一顿火锅钱😂 活动页里有明细'],
  ],
  [
    /退款|退票|取消|去不了/,
    ['活动页里有退款规则，去不了就在票夹里点“下车”', '没事，临时有事就退，名额会给候补的朋友'],
  ],
  [
    /几点|什么时候|时间|多久|几号|周几|集合(?!点)/,
    ['早上出发，提前十分钟到就行，具体时间看活动页', '大概四五个小时，中间会歇两次'],
  ],
  [
    /哪里|在哪|哪儿|地址|地点|怎么走|怎么去|停车|地铁|集合点/,
    ['集合点在活动页有地图，地铁出来走五分钟', '坐地铁最方便，停车位有点紧张'],
  ],
  [
    /下雨|天气|冷|热|雨衣|刮风/,
    ['看预报还不错，小雨照常，大雨改期', '山上比市区低五六度，带件外套'],
  ],
  [
    /带什么|装备|穿什么|鞋|登山杖|准备/,
    ['防滑的鞋、一升水、一点零食就够了', '登山杖有最好，没有我可以借你一根'],
  ],
  [
    /新手|第一次|累|体力|难不难|跟得上/,
    ['放心，新手友好，我们有人专门走在最后', '慢慢走就不累，累了就停下来看风景'],
  ],
  [/报名|名额|参加|加入|一起|约/, ['来呀来呀，人多热闹', '还有几个名额，直接在活动页报名就行']],
  [/狗|猫|小孩|小朋友|孩子/, ['可以带，牵好就行😄', '欢迎！路线不难，记得多带点水']],
  [
    /你好|您好|在吗|在不在|嗨|哈喽|早|晚上好|^hi\b|hello/i,
    ['你好呀👋', '在的在的，你说', '嗨～周末有安排吗？'],
  ],
  [/哈哈|😂|🤣|笑死/, ['哈哈哈哈', '😂😂']],
  [/[?？吗呢]\s*$/, ['我觉得可以', '应该没问题，我再确认一下告诉你', '好问题，我想想🤔']],
];

export const greeting =
  '欢迎来到 Peltra 👋 首页有附近正在报名的活动，点开就能联系主理人，上车后还能进群认识同行的朋友。有不清楚的地方，直接在这里问我～';

/**
 * `chooseAnswer` never draws from these.
 */
export const answersOfSecretary = [
  '收到！我先查一下，稍后回复你～',
  '活动的时间、地点和退款规则都在活动页里；要找主理人，点“联系”就可以直接聊',
  '好的，已经记下来了，谢谢你的反馈💚',
];

/**
 * For texts that match no subject.
 */
const smallTalk = ['好嘞', '有道理', '嗯嗯，听你的', '说得我都想出门了', '这周末去爬山吗？'];
const farewells = ['我先去忙啦，回头聊👋', '要出门了，晚点再说～', '先不聊啦，得去收拾装备了'];

/** After this many answers, the person says goodbye. */
const turnsUntilFarewell = 6;

/**
 * True for turns 6, 12, 18 and so on. It would be true for 0 as well, so the count has to start at
 * 1.
 */
export const isFarewell = (turn: number) => turn % turnsUntilFarewell === 0;

/** Returns the answer as a line of a talk. `turn` counts the answers, from 1. */
export function chooseAnswer(content: MessageContent, turn: number, random: Random): string {
  // Checked before the content, so even a question gets a goodbye on such a turn.
  if (isFarewell(turn)) return random.pick(farewells);
  switch (content.kind) {
    case 'txt': {
      // '集合点在哪' skips the subject of times, whose pattern excludes 集合 before 点, and gets an answer
      // about places. Without a match, the empty array lets the default `smallTalk` apply.
      const [, answers = smallTalk] = subjects.find(([about]) => about.test(content.text)) ?? [];
      return random.pick(answers);
    }
    case 'image':
      return random.pick([
        '哇，这是哪儿？好美',
        '拍得真好，原图发我一份',
        '[图片 landscape/ridge-answer-sunset]',
      ]);
    case 'audio':
      return random.pick(['[语音 short]', '[语音 middle]', '听到啦👌']);
    case 'video':
      return random.pick(['这段太好笑了哈哈', '好想去！', '[视频]']);
    default:
      return random.pick(['收到', '看到啦']);
  }
}
