/** Only a few widths, so that several places can share one download. */
const widths = [120, 240, 360, 480, 750, 1080, 1500];

/** The app's own picture service, which can resize. */
const ownPicture = /^https?:\/\/[^/]+\/pictures\//;

/** The `srcset` of a picture; undefined if its server can't resize. `crop` is that of `AppImage`. */
export function buildSrcSet(address: string, crop = 1): string | undefined {
  if (!ownPicture.test(address)) return undefined;
  const parameter = address.includes('?') ? '&w=' : '?w=';
  return widths
    .map((width) => `${address}${parameter}${width} ${Math.round(width / crop)}w`)
    .join(', ');
}

/** The size that was shown last, by address: a placeholder while another size loads. */
const shownSizes = new Map<string, string>();

export const findShownSize = (address: string): string | undefined => shownSizes.get(address);

export function rememberShownSize({ src, currentSrc }: HTMLImageElement): void {
  if (currentSrc !== src) shownSizes.set(src, currentSrc);
}
