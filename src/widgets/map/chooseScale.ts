import type { CameraPosition } from '#/platform/map/camera';

export interface Scale {
  metres: number;
  /** The length of the scale bar. */
  pixels: number;
}

const maxPixels = 80;
const equatorMetres = 40_075_017;

/** Returns the longest round distance that fits on the scale bar. */
export function chooseScale({ target, zoom }: Pick<CameraPosition, 'target' | 'zoom'>): Scale {
  const circle = equatorMetres * Math.cos((target.latitude / 180) * Math.PI);
  const metresPerPixel = circle / (256 * 2 ** zoom);
  const longest = maxPixels * metresPerPixel;
  const power = 10 ** Math.floor(Math.log10(longest));
  const metres = power * (longest >= 5 * power ? 5 : longest >= 2 * power ? 2 : 1);
  return { metres, pixels: Math.round(metres / metresPerPixel) };
}
