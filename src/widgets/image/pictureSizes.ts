/** Few widths, so that one download serves several places. */
const widths = [120, 240, 480, 750, 1080, 1500];

/**
 * The widths in which a picture can be had, for `srcset`. Only the app's own picture service, below
 * `/pictures/`, draws to measure; other addresses are used as they are.
 */
export function listPictureSizes(address: string): string | undefined {
  if (!/^https?:/.test(address)) return undefined;
  const url = new URL(address);
  if (!url.pathname.startsWith('/pictures/')) return undefined;
  return widths
    .map((width) => {
      url.searchParams.set('w', String(width));
      return `${url} ${width}w`;
    })
    .join(', ');
}
