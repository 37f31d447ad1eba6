import { keepCellphone } from '#/widgets/input/copiedNumbers';

export const cellphoneLength = 11;

/** "13812345678" → "+86 138 1234 5678". Returns a number without eleven digits in a row as it was typed. */
export function formatCellphoneForDisplay(cellphone: string, countryCode: string): string {
  return `${countryCode} ${cellphone.replace(/(\d{3})(\d{4})(\d{4})/g, '$1 $2 $3')}`;
}

/**
 * Returns the new text of the field. Refuses a twelfth character, but accepts a pasted number such as "+86
 * 138-1234-5678", which must not be cut to a wrong one.
 */
export function limitCellphone(next: string, previous: string): string {
  if (next.length <= cellphoneLength) return next;
  const plain = keepCellphone(next);
  return plain.length <= cellphoneLength ? plain : previous;
}
