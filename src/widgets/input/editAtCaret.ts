import { findDeletion } from './fitInsertion';

export type TextElement = HTMLInputElement | HTMLTextAreaElement;

interface Caret {
  text: string;
  place: number;
}

/**
 * Carets of fields without the focus. Such a field loses its caret when its value changes, and setting it would focus
 * the field in Safari. The caret is restored when the field gets the focus.
 */
const keptCarets = new WeakMap<TextElement, Caret>();

/**
 * Inserts text at the caret or replaces the selection, for the app's own keys. The field handles it like typed text,
 * including `maxLength`, and doesn't need the focus.
 */
export function insertAtCaret(field: TextElement, text: string): void {
  replaceText(field, readSelection(field), text);
}

/** Deletes the selection or the character before the caret. An emoji is deleted as a whole. */
export function deleteAtCaret(field: TextElement): void {
  const [from, to] = findDeletion(field.value, ...readSelection(field));
  if (from < to) replaceText(field, [from, to], '');
}

export function readSelection(field: TextElement): [start: number, end: number] {
  const { value, selectionStart, selectionEnd } = field;
  const kept = keptCarets.get(field);
  if (kept?.text === value && !hasFocus(field)) return [kept.place, kept.place];
  return [selectionStart ?? value.length, selectionEnd ?? value.length];
}

export function moveCaret(field: TextElement, place: number): void {
  if (hasFocus(field)) {
    field.setSelectionRange(place, place);
    return;
  }
  if (!keptCarets.has(field)) field.addEventListener('focus', giveCaretBack, { once: true });
  keptCarets.set(field, { text: field.value, place });
}

function giveCaretBack({ currentTarget }: Event): void {
  const field = currentTarget as TextElement;
  const kept = keptCarets.get(field);
  keptCarets.delete(field);
  if (kept?.text === field.value) field.setSelectionRange(kept.place, kept.place);
}

function hasFocus(field: TextElement): boolean {
  return document.activeElement === field;
}

function replaceText(field: TextElement, [from, to]: [number, number], text: string): void {
  const { value } = field;
  // React ignores a change made through the field's own `value` property. Use the setter of the prototype.
  const property = Object.getOwnPropertyDescriptor(Object.getPrototypeOf(field), 'value');
  property?.set?.call(field, value.slice(0, from) + text + value.slice(to));
  moveCaret(field, from + text.length);
  field.dispatchEvent(new InputEvent('input', { bubbles: true }));
  // Keep the end of the text visible while typing there.
  if (readSelection(field)[1] === field.value.length) field.scrollTop = field.scrollHeight;
}
