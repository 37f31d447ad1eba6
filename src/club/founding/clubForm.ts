import type { City } from '#/services/cityAndTags';

export interface ClubForm {
  /** The uploaded file; its id is empty before that. */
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

/** What the person is asked for first; nothing when the form can be sent. */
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

/** Whether the button looks ready. It takes taps before that too, and then says what is missing. */
export const isComplete = (form: ClubForm): boolean =>
  findMissing(form) === undefined && /^1\d{10}$/.test(form.cellphone.trim());
