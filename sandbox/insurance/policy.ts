/*
 * Lays out an insurance policy as two PDF pages: a table of facts about the insured person and the
 * event, then a summary of the terms. The facts are gathered from the policy and the records it
 * leads to, and positions are computed from row numbers.
 */
import { IdentityType } from '#/proto/gen/peltra/identity_pb';
import type { Policy } from '../world/identities.ts';
import type { WorldDatabase } from '../world/index.ts';
import { type PdfText, writePdf } from './pdf.ts';

/**
 * The time zone is fixed, so the text doesn't depend on where the server runs.
 */
const writeTime = (time: number) =>
  new Date(time).toLocaleString('zh-CN', { timeZone: 'Asia/Shanghai', hour12: false });

/**
 * The first string of each group is its heading. Lines are broken by hand, because the PDF writer
 * doesn't wrap text.
 */
const clauses = [
  [
    '保险责任',
    '被保险人在保险期间内参加本活动，因遭受意外伤害造成的身故、',
    '伤残和医疗费用，由保险人按本保单约定的限额赔偿。',
  ],
  [
    '责任免除',
    '被保险人故意行为、酒后参加活动、擅自离开领队规定的路线，',
    '以及投保前已有的疾病，不在保障范围之内。',
  ],
  [
    '出险之后',
    '请先就医，保留病历、发票原件，并在 48 小时之内通知领队',
    '或拨打保险人的服务电话。',
  ],
  ['退保', '活动开始之前取消报名的，本保单自动失效。'],
];

/** Writes the policy as a PDF: who is insured, for what, and until when. */
export function writePolicy(policy: Policy, { participations, campaigns, posts }: WorldDatabase) {
  const { insured, participationId, issuedAt } = policy;
  // A policy knows its participation, which leads to the campaign and on to the post with title
  // and times. Without a post those two rows stay blank and the rest is still written.
  const campaign = campaigns.get(participations.get(participationId)?.campaignId ?? '');
  const post = posts.get(campaign?.postId ?? '');
  const document = insured.cardType === IdentityType.ID_CARD ? '身份证' : '护照';
  const facts = [
    ['保单号', policy.id],
    ['被保险人', insured.name],
    ['证件', `${document} ${insured.cardNo}`],
    ['活动', post?.title ?? ''],
    ['保险期间', post ? `${writeTime(post.startsAt)} 至 ${writeTime(post.endsAt)}` : ''],
    ['意外身故、伤残', '200,000 元'],
    ['意外医疗', '20,000 元'],
    ['投保时间', writeTime(issuedAt)],
  ];
  const table = facts.flatMap(([name = '', value = ''], index): PdfText[] => {
    // Rows are 34 points apart, so the eight facts run from 170 to 408.
    const y = 170 + index * 34;
    return [
      { text: name, x: 64, y },
      { text: value, x: 190, y },
    ];
  });
  // The groups are flattened before positions are given, so the second index counts on through all
  // 11 lines, from 130 to 410.
  const terms = clauses
    .flatMap((lines) => lines.map((text, index) => ({ text, size: index === 0 ? 14 : 11 })))
    .map((line, index) => ({ ...line, x: 64, y: 130 + index * 28 }));
  return writePdf([
    [{ text: '户外运动意外伤害保险单', x: 160, y: 100, size: 24 }, ...table],
    [{ text: '保险条款摘要', x: 64, y: 80, size: 20 }, ...terms],
  ]);
}
