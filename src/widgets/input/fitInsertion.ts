/** Made when there is something to split: it takes a cheap phone a tenth of a second. */
let segmenter: Intl.Segmenter | undefined;

function splitCharacters(text: string): string[] {
  segmenter ??= new Intl.Segmenter('zh', { granularity: 'grapheme' });
  return Array.from(segmenter.segment(text), ({ segment }) => segment);
}

/** Counts what people see as characters: an emoji is one. */
export function countCharacters(text: string): number {
  return splitCharacters(text).length;
}

/** An emoji may be several. */
export function countCodePoints(text: string): number {
  return Array.from(text).length;
}

/**
 * Takes what is too much out of what was just put in before the caret, never out of the rest, and
 * never a part of a character.
 */
export function fitInsertion(
  text: string,
  caret: number,
  maxLength: number,
  countLength = countCharacters,
): { text: string; caret: number } {
  let excess = countLength(text) - maxLength;
  if (excess <= 0) return { text, caret };
  const before = splitCharacters(text.slice(0, caret));
  while (excess > 0 && before.length > 0) excess -= countLength(before.pop() ?? '');
  const kept = before.join('');
  return { text: kept + text.slice(caret), caret: kept.length };
}

/** What the delete key takes away: what is selected, or the one character before the caret. */
export function findDeletion(text: string, start: number, end: number): [from: number, to: number] {
  if (start < end) return [start, end];
  const last = splitCharacters(text.slice(0, start)).at(-1) ?? '';
  return [start - last.length, start];
}
