/**
 * On a bad line a style sheet may never come, and the app would stand there as bare text. Browsers start
 * the scripts once all sheets have settled, but some don't wait for those in the page's body.
 */
export async function awaitStyles(): Promise<void> {
  const links = [...document.querySelectorAll<HTMLLinkElement>('link[rel="stylesheet"]')];
  const haveCome = () => links.every(({ sheet }) => sheet);
  if (haveCome()) return;
  if (document.readyState !== 'complete') {
    await new Promise((resolve) => window.addEventListener('load', resolve, { once: true }));
  }
  if (!haveCome()) throw new Error('a style sheet has not come');
}
