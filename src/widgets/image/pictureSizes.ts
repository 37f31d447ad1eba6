/** Only a few widths, so that several places can share one download. */
const widths = [120, 240, 360, 480, 750, 1080, 1500];

/** The app's own picture service, which can resize. */
const ownPicture = /^https?:\/\/[^/]+\/pictures\//;

const addWidth = (address: string, width: number | undefined): string =>
  `${address}${address.includes('?') ? '&' : '?'}w=${width}`;

/** The `srcset` of a picture; undefined if its server can't resize. */
export function buildSrcSet(address: string): string | undefined {
  if (!ownPicture.test(address)) return undefined;
  return widths.map((width) => `${addWidth(address, width)} ${width}w`).join(', ');
}

/**
 * The address of the size that fits a box. `crop` is that of `AppImage`. In long lists this costs less than a `srcset`,
 * which the browser parses for each picture.
 */
export function choosePictureSize(
  address: string,
  shownWidth: number,
  crop = 1,
  density = devicePixelRatio,
): string {
  if (!ownPicture.test(address)) return address;
  const needed = shownWidth * crop * density;
  return addWidth(address, widths.find((width) => width >= needed) ?? widths.at(-1));
}

/** The size that was shown last, by address: a placeholder while another size loads. */
const shownSizes = new Map<string, string>();

export const findShownSize = (address: string): string | undefined => shownSizes.get(address);

export const rememberShownSize = (address: string, shown: string) => shownSizes.set(address, shown);
