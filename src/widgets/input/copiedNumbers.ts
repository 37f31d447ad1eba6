/*
 * Filters for fields with a number. Phones copy numbers with blanks, dashes, invisible characters and full-width digits,
 * and fill in the country code: without a filter, `maxLength` would cut them to a wrong number.
 */

export const keepDigits = (text: string): string => text.normalize('NFKC').replace(/\D/g, '');

/** The country code, or the digits that were typed before a whole number was pasted. Landlines stay whole. */
const beforeCellphone = /^((0|1\d*)(?=1[3-9]\d{9}$)|(00)?86)/;

/** The eleven digits of a mobile number, without the country code: "+86 138-1234-5678" → "13812345678". */
export function keepCellphone(text: string): string {
  const digits = keepDigits(text);
  // A number that is being corrected may begin with 86: "13861234567" without its first two digits.
  return digits.length > 11 ? digits.replace(beforeCellphone, '') : digits;
}

/** For numbers that may contain letters. */
export const keepLettersAndDigits = (text: string): string =>
  text.normalize('NFKC').replace(/[^A-Za-z0-9]/g, '');
