/** Marks the document from the first Tab key until the next touch, so that the focus is shown on phones, too. */
export function watchHardwareKeys(): void {
  const mark = (hasKeys: boolean) =>
    document.documentElement.toggleAttribute('data-has-keys', hasKeys);
  addEventListener('keydown', ({ key }) => key === 'Tab' && mark(true), true);
  addEventListener('pointerdown', () => mark(false), true);
}
