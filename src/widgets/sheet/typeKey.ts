const decimals = 2;

/** The text after a key of the keypad. Ignores keys that make it no number, too large or longer than two decimals. */
export function typeKey(entered: string, key: string): string {
  const text = entered + key;
  const fraction = text.split('.')[1] ?? '';
  const isNumber = text !== '.' && !Number.isNaN(Number(text));
  const isExact = Number(text) * 10 ** decimals <= Number.MAX_SAFE_INTEGER;
  return isNumber && isExact && fraction.length <= decimals ? text : entered;
}
