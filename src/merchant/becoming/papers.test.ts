/*
 * Checks the form rules by filling in a form the way a user would: ask for the first missing part,
 * supply it, and ask again until nothing is missing. The finished papers then go through the
 * confirmation rows and the request builders. A separate table checks which errors count as a
 * refusal and what reason is cut out of them.
 */
import { expect, it } from 'vitest';
import { ApiCallError, newNetworkError } from '#/data/errors';
import { MerchantType } from '#/proto/gen/peltra/merchant_pb';
import {
  buildConfirmRows,
  describeCompany,
  describePerson,
  emptyPapers,
  type FormKind,
  findMissing,
  type Papers,
  type PhotoName,
  type TextName,
} from './papers';
import { readRefusal } from './readRefusal';

/** Fills in each part that the form asks for, and returns the list of what it asked. */
function fillIn(kind: FormKind) {
  const photo = (name: string) => ({ objectId: `object-${name}`, preview: '' });
  const photos: Record<string, PhotoName> = {
    请上传身份证人像面照片: 'portrait',
    请上传身份证国徽面照片: 'emblem',
    请上传您的营业执照: 'license',
  };
  // The message is the key, so these texts must match those of the form exactly. The entry for the
  // validity period fills two parts at once, because both dates have the same message.
  const texts: Record<string, Partial<Record<TextName, string>>> = {
    请填写本人姓名: { name: '陈屿' },
    请填写本人身份证号: { idCardNo: '33010619900307001X' },
    请填写身份证有效期: { validFrom: '2021-04-09', validUntil: '2041-04-09' },
    请填写本人银行卡号: { bankNo: '6222021234567890' },
    请填写银行预留手机号: { bankCellphone: '13800000001' },
    请填写营业执照上企业名称: { payeeName: '山野户外' },
    请填写营业执照上执照号: { licenseNo: '91330106' },
    请填写企业法人姓名: { legalPersonName: '陈屿' },
    请填写法人手机号: { legalPersonCellphone: '13800000001' },
    请填写法人身份证号: { legalPersonIdCardNo: '33010619900307001X' },
    请填写结算账户银行卡号: { bankAccountNo: '33050161' },
    请填写开户行联行号: { bankChannelNo: '105331000' },
    请填写联系人姓名: { contactName: '阿木' },
    请填写联系人手机号: { contactCellphone: '13800000009' },
  };
  let papers: Papers = emptyPapers;
  const asked: string[] = [];
  for (let next = findMissing(papers, kind); next; next = findMissing(papers, kind)) {
    // A message without an entry above changes nothing and would come up again forever. This turns
    // the endless loop into a failure.
    if (asked.includes(next)) throw new Error(`${next} is asked for twice`);
    asked.push(next);
    const name = photos[next];
    papers = name
      ? { ...papers, photos: { ...papers.photos, [name]: photo(name) } }
      : { ...papers, texts: { ...papers.texts, ...texts[next] } };
  }
  return { papers, asked };
}

it('asks a person for each part in order and sends it in the right field', () => {
  const { papers, asked } = fillIn('personal');
  // Eight parts are needed, but the two dates share one question, which leaves seven.
  expect(asked).toHaveLength(7);
  expect(asked[0]).toBe('请上传身份证人像面照片');
  expect(buildConfirmRows(papers, 'personal')).toContainEqual({
    label: '证件有效期',
    value: '2021.04.09-2041.04.09',
  });
  expect(describePerson(papers)).toMatchObject({
    idCardStartDate: { year: 2021, month: 4, day: 9 },
    idCardPortraitSideObjectId: 'object-portrait',
    idCardEmblemSideObjectId: 'object-emblem',
    bankNo: '6222021234567890',
  });
});

it.each([
  [MerchantType.INDIVIDUAL_BUSINESS, MerchantType.INDIVIDUAL_BUSINESS],
  [MerchantType.COMPANY, MerchantType.COMPANY],
])('asks a company of type %i for everything in turn', (type, accountType) => {
  const { papers, asked } = fillIn('company');
  expect(asked).toHaveLength(12);
  // Nine rows remain of the twelve parts, since the three photos have none.
  expect(buildConfirmRows(papers, 'company').map(({ label }) => label)).toEqual([
    '企业名称',
    '营业执照号',
    '法人姓名',
    '法人手机号',
    '法人身份证',
    '对公银行卡',
    '对公联行号',
    '联系人',
    '联系人手机',
  ]);
  expect(describeCompany(papers, type)).toMatchObject({
    accountType,
    licenseObjectId: 'object-license',
    contactCellphone: '13800000009',
    bankChannelNo: '105331000',
  });
});

const answer = (status: number, message: string) => new ApiCallError(status, {}, 'ANY', message);

// The reason is the text between the first mark and the next one, with its spaces kept, whatever
// the status is. Without a mark, the whole message counts for status 400, but not for 401, 409 or
// 500.
it.each([
  [answer(400, '开户失败 cause: 卡号不正确'), ' 卡号不正确'],
  [answer(400, '开户失败 cause:卡号 cause:户名'), '卡号 '],
  [answer(400, '资料不完整'), '资料不完整'],
  [answer(500, '开户失败 cause:户名不一致'), '户名不一致'],
  [answer(500, '服务器异常'), undefined],
  [answer(401, '登录已失效'), undefined],
  [answer(409, '资料正在审核'), undefined],
  [newNetworkError('offline'), undefined],
])('takes %s for the refusal %s', (error, reason) => {
  expect(readRefusal(error)).toBe(reason);
});
