/*
 * Filters for fields with a number. Phones copy numbers with blanks and dashes, and fill in the country code: without
 * a filter, `maxLength` would cut them to a wrong number.
 */

export const keepDigits = (text: string): string => text.replace(/\D/g, '');

/** "+86 138-1234-5678" → "13812345678". Phones may put invisible characters before it. */
export const keepCellphone = (text: string): string =>
  keepDigits(text.replace(/^[^\d+]*(\+|00)86/, ''));

/** For numbers that may contain letters. */
export const removeBlanks = (text: string): string => text.replace(/\s/g, '');
