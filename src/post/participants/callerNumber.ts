export const phoneNumberLength = 11;

/** "13812345678" → "138-1234-5678". Shorter numbers stay as they are. */
export function formatCallerNumber(number: string): string {
  if (number.length < phoneNumberLength) return number;
  return [number.slice(0, 3), number.slice(3, 7), number.slice(7, phoneNumberLength)].join('-');
}

/** The error text for an invalid number; undefined for a valid one. */
export function findNumberFault(number: string): string | undefined {
  if (!number) return '请填写输入框内容';
  return /^1\d{10}$/.test(number) ? undefined : '请填写正确的手机号';
}
