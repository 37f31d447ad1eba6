/** Opens the phone's dialler. False for what isn't a number: it must not become another kind of address. */
export function dialNumber(text: string): boolean {
  const number = text.replace(/[\s-]/g, '');
  if (!/^\+?\d+$/.test(number)) return false;
  window.location.assign(`tel:${number}`);
  return true;
}
