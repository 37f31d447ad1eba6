/*
 * Runs one table of forms through findMissing and isComplete, to fix which message wins when
 * several fields are missing and when the button looks ready.
 */
import { create } from '@bufbuild/protobuf';
import { expect, it } from 'vitest';
import { OperationalConfig_CitySchema } from '#/proto/gen/peltra/config_pb';
import { type ClubForm, emptyClubForm, findMissing, isComplete } from './clubForm';

const hangzhou = create(OperationalConfig_CitySchema, {
  name: '杭州市',
  division: { code: '330100' },
});
/**
 * A form that passes both checks. Most rows copy it and break one or two fields, so the expected
 * message can be traced to those fields.
 */
const full: ClubForm = {
  logo: { objectId: 'o1', remoteUrl: 'https://files.example/o1' },
  name: '山野户外',
  city: hangzhou,
  cellphone: '13800000002',
  hasAgreed: true,
};

// Rows with two gaps pin the order of the checks: a blank name without a city must give the
// message for the name. A city created without a division counts as missing, because findMissing
// looks for the division code.
it.each<[string | undefined, boolean, ClubForm]>([
  ['请上传俱乐部头像', false, emptyClubForm],
  ['请填写俱乐部名称', false, { ...full, name: ' ', city: undefined }],
  ['请选择俱乐部位置', false, { ...full, city: undefined, hasAgreed: false }],
  ['请选择俱乐部位置', false, { ...full, city: create(OperationalConfig_CitySchema) }],
  ['请填写主理人联系方式', false, { ...full, cellphone: '', hasAgreed: false }],
  ['请勾选协议', false, { ...full, hasAgreed: false }],
  // Only the backend checks the number.
  [undefined, false, { ...full, cellphone: '1380000000' }],
  [undefined, true, full],
])('shows "%s" for the first missing field, and isComplete is %s', (missing, ready, form) => {
  expect(findMissing(form)).toBe(missing);
  expect(isComplete(form)).toBe(ready);
});
