import { findDeletion } from './fitInsertion';

export type TextElement = HTMLInputElement | HTMLTextAreaElement;

interface Caret {
  text: string;
  place: number;
}

/**
 * Fields without the focus lose their caret when they are drawn anew, and setting it would give the
 * focus to them in Safari. So it is kept here until they have the focus again.
 */
const keptCarets = new WeakMap<TextElement, Caret>();

/**
 * Puts text where the caret is, in place of what is selected, for keys of the app's own. The field
 * takes it as typed, with its own longest length, and doesn't need the focus.
 */
export function insertAtCaret(field: TextElement, text: string): void {
  replaceText(field, readSelection(field), text);
}

/** Deletes what is selected, or the one character before the caret: an emoji goes as a whole. */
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
  // React overlooks what is written through the field's own property.
  const property = Object.getOwnPropertyDescriptor(Object.getPrototypeOf(field), 'value');
  property?.set?.call(field, value.slice(0, from) + text + value.slice(to));
  moveCaret(field, from + text.length);
  field.dispatchEvent(new InputEvent('input', { bubbles: true }));
  // What is written at the end stays in sight.
  if (readSelection(field)[1] === field.value.length) field.scrollTop = field.scrollHeight;
}
