/**
 * Throws if a style sheet is missing, since the app would appear as plain text. Browsers start the scripts after all
 * sheets have loaded or failed, but some don't wait for those in the body.
 */
export async function awaitStyles(): Promise<void> {
  const links = [...document.querySelectorAll<HTMLLinkElement>('link[rel="stylesheet"]')];
  const haveLoaded = () => links.every(({ sheet }) => sheet);
  if (haveLoaded()) return;
  if (document.readyState !== 'complete') {
    await new Promise((resolve) => window.addEventListener('load', resolve, { once: true }));
  }
  if (!haveLoaded()) throw new Error('a style sheet failed to load');
}
