/** Few widths, so that one download serves several places. */
const widths = [120, 240, 480, 750, 1080, 1500];

/** The app's own picture service, which draws to measure. */
const ownPicture = /^https?:\/\/[^/]+\/pictures\//;

/** The widths in which a picture can be had, for `srcset`; other addresses are used as they are. */
export function listPictureSizes(address: string): string | undefined {
  if (!ownPicture.test(address)) return undefined;
  const parameter = address.includes('?') ? '&w=' : '?w=';
  return widths.map((width) => `${address}${parameter}${width} ${width}w`).join(', ');
}
