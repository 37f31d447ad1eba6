/** Few widths, so that one download serves several places. */
const widths = [120, 240, 360, 480, 750, 1080, 1500];

/** The app's own picture service, which draws to measure. */
const ownPicture = /^https?:\/\/[^/]+\/pictures\//;

/**
 * The widths in which a picture can be had, for `srcset`; other addresses are used as they are. Of a
 * cropped picture only a part fills the box, so each width is worth less.
 */
export function listPictureSizes(address: string, crop = 1): string | undefined {
  if (!ownPicture.test(address)) return undefined;
  const parameter = address.includes('?') ? '&w=' : '?w=';
  return widths
    .map((width) => `${address}${parameter}${width} ${Math.round(width / crop)}w`)
    .join(', ');
}

/** By address, the size that was shown last: it is at hand when another size is wanted. */
const shownSizes = new Map<string, string>();

export const findShownSize = (address: string): string | undefined => shownSizes.get(address);

export function rememberShownSize({ src, currentSrc }: HTMLImageElement): void {
  if (currentSrc !== src) shownSizes.set(src, currentSrc);
}
