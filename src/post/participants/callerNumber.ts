export const longestNumber = 11;

/** "13812345678" → "138-1234-5678"; what is shorter stays as it is. */
export function formatCallerNumber(number: string): string {
  if (number.length < longestNumber) return number;
  return [number.slice(0, 3), number.slice(3, 7), number.slice(7, longestNumber)].join('-');
}

/** What to tell somebody who wants to be called on this number; nothing when that works. */
export function findNumberFault(number: string): string | undefined {
  if (!number) return '请填写输入框内容';
  return /^1\d{10}$/.test(number) ? undefined : '请填写正确的手机号';
}
