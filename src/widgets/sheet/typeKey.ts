const decimals = 2;

/**
 * The entered text after a key of the numeric keypad. A key that would leave no number, more than
 * two decimals or more digits than a number holds exactly changes nothing.
 */
export function typeKey(entered: string, key: string): string {
  const text = entered + key;
  const fraction = text.split('.')[1] ?? '';
  const isNumber = text !== '.' && !Number.isNaN(Number(text));
  const isExact = Number(text) * 10 ** decimals <= Number.MAX_SAFE_INTEGER;
  return isNumber && isExact && fraction.length <= decimals ? text : entered;
}
