/**
 * Opens the phone's dialler. Returns false when the text isn't a phone number, which could make another kind of URL.
 */
export function dialNumber(text: string): boolean {
  const number = text.replace(/[\s-]/g, '');
  if (!/^\+?\d+$/.test(number)) return false;
  window.location.assign(`tel:${number}`);
  return true;
}
