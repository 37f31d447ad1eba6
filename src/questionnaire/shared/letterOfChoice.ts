/**
 * Turns a zero-based index into a capital letter: 0 gives A, 2 gives C.
 */
const firstLetter = 'A'.charCodeAt(0);

export const letterOfChoice = (index: number): string => String.fromCharCode(firstLetter + index);
