export const cellphoneLength = 11;

/** "13812345678" → "+86 138 1234 5678"; a number without eleven digits in a row stays as typed. */
export function formatCellphoneForDisplay(cellphone: string, countryCode: string): string {
  return `${countryCode} ${cellphone.replace(/(\d{3})(\d{4})(\d{4})/g, '$1 $2 $3')}`;
}

/**
 * What the field holds after an edit. A twelfth character is refused, but a number that is pasted or
 * filled in as "+86 138-1234-5678" must not be cut to a wrong one.
 */
export function limitCellphone(next: string, previous: string): string {
  if (next.length <= cellphoneLength) return next;
  const plain = next.replace(/^\s*(\+|00)86|[\s-]/g, '');
  return plain.length <= cellphoneLength ? plain : previous;
}
