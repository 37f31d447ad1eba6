const decimals = 2;

/**
 * The text after a key of the keypad. Ignores keys that make it no number, too large or longer than two decimals. A point
 * at the start means "0.": if it were ignored, ".5" would become 5.
 */
export function typeKey(entered: string, key: string): string {
  const text = (key === '.' && !entered ? '0' : entered) + key;
  const fraction = text.split('.')[1] ?? '';
  const isNumber = !Number.isNaN(Number(text));
  const isExact = Number(text) * 10 ** decimals <= Number.MAX_SAFE_INTEGER;
  return isNumber && isExact && fraction.length <= decimals ? text : entered;
}
