import type { City } from '#/services/cityAndTags';

export interface ClubForm {
  /** `objectId` is empty before the upload. */
  logo: { objectId: string; remoteUrl: string };
  name: string;
  city: City | undefined;
  cellphone: string;
  hasAgreed: boolean;
}

export const emptyClubForm: ClubForm = {
  logo: { objectId: '', remoteUrl: '' },
  name: '',
  city: undefined,
  cellphone: '',
  hasAgreed: false,
};

export const hasInput = ({ logo, name, city, cellphone }: ClubForm): boolean =>
  Boolean(logo.objectId || name.trim() || city || cellphone.trim());

/** The message for the first missing field; undefined when the form can be sent. */
export function findMissing({
  logo,
  name,
  city,
  cellphone,
  hasAgreed,
}: ClubForm): string | undefined {
  if (!logo.objectId) return '请上传俱乐部头像';
  if (!name.trim()) return '请填写俱乐部名称';
  if (!city?.division?.code) return '请选择俱乐部位置';
  if (!cellphone.trim()) return '请填写主理人联系方式';
  return hasAgreed ? undefined : '请勾选协议';
}

/** Only for the look of the button. An incomplete form can still be tapped, and then shows what is missing. */
export const isComplete = (form: ClubForm): boolean =>
  findMissing(form) === undefined && /^1\d{10}$/.test(form.cellphone.trim());
