/** Created at first use: it takes 100 ms on a slow phone. */
let segmenter: Intl.Segmenter | undefined;

function splitCharacters(text: string): string[] {
  segmenter ??= new Intl.Segmenter('zh', { granularity: 'grapheme' });
  return Array.from(segmenter.segment(text), ({ segment }) => segment);
}

/** Counts visible characters: an emoji is one. */
export function countCharacters(text: string): number {
  return splitCharacters(text).length;
}

/** Counts code points: an emoji may be several. */
export function countCodePoints(text: string): number {
  return Array.from(text).length;
}

/** Shortens a text to `maxLength`. Removes whole characters before the caret, where text was just inserted. */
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

/** The range that the delete key removes: the selection, or the character before the caret. */
export function findDeletion(text: string, start: number, end: number): [from: number, to: number] {
  if (start < end) return [start, end];
  const last = splitCharacters(text.slice(0, start)).at(-1) ?? '';
  return [start - last.length, start];
}
