/*
 * Holds the rules of the application form as plain data and pure functions. One table describes
 * the text fields, another lists the parts that each kind of form needs, in order. That list
 * drives both the search for the first missing part and the rows of the confirmation, so a change
 * to it affects both. Filled-in papers are finally turned into one of two request messages, one
 * for a person and one for a business.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import {
  type CreateIndividualBusinessMerchantRequestSchema,
  type CreateMerchantRequestSchema,
  MerchantType,
} from '#/proto/gen/peltra/merchant_pb';
import { keepCellphone, keepDigits, keepLettersAndDigits } from '#/widgets/input/copiedNumbers';

/** Self-employed people and companies have the same form. */
export type FormKind = 'personal' | 'company';

/**
 * The company form needs all three, the personal form only the first two.
 */
export type PhotoName = 'portrait' | 'emblem' | 'license';

export interface Photo {
  objectId: string;
  /** A small copy as a `data:` URL. The original isn't stored on the phone. */
  preview: string;
}

/**
 * How a text field is shown, limited and checked. The filter is optional: names, for example, have
 * none.
 */
export interface TextPart {
  title: string;
  hint: string;
  maxLength: number;
  isNumber?: boolean;
  filter?: (text: string) => string;
  /** The message when it is missing. */
  missing: string;
  /** The label in the confirmation. */
  label: string;
}

/**
 * These three hold the limits and filters that several fields share. They are spread into the
 * entries below.
 */
const bankNumber = { maxLength: 50, isNumber: true, filter: keepDigits };
const cellphone = { maxLength: 11, isNumber: true, filter: keepCellphone };
const idNumber = { maxLength: 18, filter: keepLettersAndDigits };
/**
 * Both dates take their title and label from here, and the confirmation joins them in one row.
 */
const dateOfIdCard = { title: '身份证有效期', hint: '', maxLength: 10, label: '证件有效期' };

/**
 * The keys matter beyond this table: company texts are sent under the same names, so renaming a
 * key changes the request. `satisfies` checks the entries but keeps the exact keys for the type of
 * the names.
 */
export const textParts = {
  name: {
    title: '姓名',
    hint: '填写本人姓名',
    maxLength: 50,
    missing: '请填写本人姓名',
    label: '姓名',
  },
  idCardNo: {
    title: '身份证号',
    hint: '填写本人身份证号',
    ...idNumber,
    missing: '请填写本人身份证号',
    label: '身份证号码',
  },
  /** In the format 2031-04-09. */
  validFrom: { ...dateOfIdCard, missing: '请填写身份证有效期' },
  validUntil: { ...dateOfIdCard, missing: '请填写身份证有效期' },
  bankNo: {
    title: '绑定银行卡',
    hint: '填写本人银行卡号',
    ...bankNumber,
    missing: '请填写本人银行卡号',
    label: '绑定银行卡',
  },
  bankCellphone: {
    title: '银行预留手机号',
    hint: '填写银行预留手机号',
    ...cellphone,
    missing: '请填写银行预留手机号',
    label: '预留手机号',
  },
  payeeName: {
    title: '企业名称',
    hint: '填写营业执照上企业名称',
    maxLength: 50,
    missing: '请填写营业执照上企业名称',
    label: '企业名称',
  },
  licenseNo: {
    title: '营业执照号',
    hint: '填写营业执照上执照号',
    maxLength: 50,
    filter: keepLettersAndDigits,
    missing: '请填写营业执照上执照号',
    label: '营业执照号',
  },
  legalPersonName: {
    title: '法人姓名',
    hint: '填写企业法人姓名',
    maxLength: 50,
    missing: '请填写企业法人姓名',
    label: '法人姓名',
  },
  legalPersonCellphone: {
    title: '法人手机号',
    hint: '填写法人手机号',
    ...cellphone,
    missing: '请填写法人手机号',
    label: '法人手机号',
  },
  legalPersonIdCardNo: {
    title: '法人身份证号',
    hint: '填写法人身份证号',
    ...idNumber,
    missing: '请填写法人身份证号',
    label: '法人身份证',
  },
  bankAccountNo: {
    title: '对公账户银行卡',
    hint: '填写对公账户银行卡号',
    ...bankNumber,
    missing: '请填写结算账户银行卡号',
    label: '对公银行卡',
  },
  bankChannelNo: {
    title: '对公账户联行号',
    hint: '填写对公账户联行号',
    ...bankNumber,
    missing: '请填写开户行联行号',
    label: '对公联行号',
  },
  contactName: {
    title: '姓名',
    hint: '填写联系人姓名',
    maxLength: 50,
    missing: '请填写联系人姓名',
    label: '联系人',
  },
  contactCellphone: {
    title: '手机号',
    hint: '填写联系人手机号',
    ...cellphone,
    missing: '请填写联系人手机号',
    label: '联系人手机',
  },
} satisfies Record<string, TextPart>;

export type TextName = keyof typeof textParts;

/**
 * Parts that haven't been filled in are absent. The inner records are read-only, so a change
 * builds new ones instead of writing to them, which also protects the shared empty papers.
 */
export interface Papers {
  texts: Readonly<Partial<Record<TextName, string>>>;
  photos: Readonly<Partial<Record<PhotoName, Photo>>>;
}

export const emptyPapers: Papers = { texts: {}, photos: {} };

export const missingPhotos: Record<PhotoName, string> = {
  portrait: '请上传身份证人像面照片',
  emblem: '请上传身份证国徽面照片',
  license: '请上传您的营业执照',
};

/**
 * Tells the two kinds of part apart by the keys of the photo messages. A text part must therefore
 * never have the name of a photo.
 */
const isPhoto = (part: TextName | PhotoName): part is PhotoName => part in missingPhotos;

/** In the order in which the user is asked for them. */
const neededParts: Record<FormKind, readonly (TextName | PhotoName)[]> = {
  personal: [
    'portrait',
    'emblem',
    'name',
    'idCardNo',
    'validFrom',
    'validUntil',
    'bankNo',
    'bankCellphone',
  ],
  company: [
    'license',
    'payeeName',
    'licenseNo',
    'portrait',
    'emblem',
    'legalPersonName',
    'legalPersonCellphone',
    'legalPersonIdCardNo',
    'bankAccountNo',
    'bankChannelNo',
    'contactName',
    'contactCellphone',
  ],
};

/**
 * Every type other than an individual gets the company form, including self-employed businesses.
 */
export const kindOf = (type: MerchantType): FormKind =>
  type === MerchantType.INDIVIDUAL ? 'personal' : 'company';

/**
 * Counts keys, not contents: a text that was typed and then emptied still counts as input if its
 * key is there.
 */
export const hasMerchantFormInput = ({ texts, photos }: Papers): boolean =>
  Object.keys(texts).length + Object.keys(photos).length > 0;

/** A message about the first missing part. Undefined when the form is complete. */
export function findMissing({ texts, photos }: Papers, kind: FormKind): string | undefined {
  // An empty text counts as missing, just like an absent one. With a portrait but no emblem, a
  // personal form stops at the emblem, even if later parts are missing, too.
  const missing = neededParts[kind].find((part) => !(isPhoto(part) ? photos[part] : texts[part]));
  if (!missing) return undefined;
  return isPhoto(missing) ? missingPhotos[missing] : textParts[missing].missing;
}

export interface MerchantConfirmRow {
  label: string;
  value: string;
}

/** The rows of the confirmation. */
export function buildConfirmRows({ texts }: Papers, kind: FormKind): MerchantConfirmRow[] {
  return neededParts[kind].flatMap((part) => {
    // Photos have no row, and the end date is shown in the row of the start date. An empty array
    // makes flatMap leave the part out.
    if (isPhoto(part) || part === 'validUntil') return [];
    const { label } = textParts[part];
    if (part !== 'validFrom') return { label, value: texts[part] ?? '' };
    const dates = [texts.validFrom, texts.validUntil];
    // 2021-04-09 and 2041-04-09 become 2021.04.09-2041.04.09. The dots keep the dash free for the
    // range. An absent date leaves its side of the dash empty.
    return { label, value: dates.map((date) => date?.replaceAll('-', '.')).join('-') };
  });
}

/**
 * Picks the fields by name, so texts that belong to the company form aren't sent.
 */
export function describePerson({
  texts,
  photos,
}: Papers): MessageInitShape<typeof CreateMerchantRequestSchema> {
  const { name, bankCellphone, bankNo, idCardNo, validFrom, validUntil } = texts;
  return {
    name,
    bankCellphone,
    bankNo,
    idCardNo,
    idCardStartDate: readDate(validFrom),
    idCardExpirationDate: readDate(validUntil),
    ...describeIdCard(photos),
  };
}

export function describeCompany(
  { texts, photos }: Papers,
  type: MerchantType,
): MessageInitShape<typeof CreateIndividualBusinessMerchantRequestSchema> {
  // Takes out two texts of the personal form. Everything else in the texts is passed on under its
  // own key.
  const { name: _, bankNo: __, ...company } = texts;
  // Only a self-employed business keeps its own type. Any other type is sent as a company.
  const isBusiness = type === MerchantType.INDIVIDUAL_BUSINESS;
  return {
    ...company,
    licenseObjectId: photos.license?.objectId,
    ...describeIdCard(photos),
    accountType: isBusiness ? type : MerchantType.COMPANY,
  };
}

/**
 * Shared by both requests. A photo that is absent gives an undefined id.
 */
export const describeIdCard = ({ portrait, emblem }: Papers['photos']) => ({
  idCardPortraitSideObjectId: portrait?.objectId,
  idCardEmblemSideObjectId: emblem?.objectId,
});

/**
 * Splits 2021-04-09 into the numbers 2021, 4 and 9; the leading zeros disappear. It expects the
 * format that the form stores and doesn't check it.
 */
function readDate(text = '') {
  const [year, month, day] = text.split('-').map(Number);
  return { year, month, day };
}

/** In the format of the form: 2031-04-09. */
export function writeDate(date: Date): string {
  // getMonth counts from 0, so April gives 3 and needs the 1. Padding turns 4 into 04. The parts
  // are in local time, so the day is the one that the user's calendar shows.
  const [month, day] = [date.getMonth() + 1, date.getDate()].map((part) =>
    String(part).padStart(2, '0'),
  );
  return `${date.getFullYear()}-${month}-${day}`;
}
