/** Rounds, to keep the SVG files small. */
export const round = (value: number) => Math.round(value * 10) / 10;

/**
 * Mixes red, green and blue separately; a share of 0 gives `from`, 1 gives `to`. Both must be
 * written as "#rrggbb", because digits are read at fixed positions. Black and white with a share
 * of 0.4 give 102 per channel, thus "#666666".
 */
export function mixColors(from: string, to: string, share: number): string {
  const channel = (color: string, index: number) =>
    Number.parseInt(color.slice(1 + index * 2, 3 + index * 2), 16);
  const mixed = [0, 1, 2].map((index) => {
    const start = channel(from, index);
    return Math.round(start + (channel(to, index) - start) * share)
      .toString(16)
      .padStart(2, '0');
  });
  return `#${mixed.join('')}`;
}

/** Several colours make a gradient from top to bottom. */
export function shape(path: string, fill: string | readonly string[], more = ''): string {
  if (typeof fill === 'string') return `<path d="${path}" fill="${fill}" ${more}/>`;
  // The id is made of the colours, so equal gradients in one document share an id and a
  // definition, and either serves both. "#" has to go, as it would break the reference in `url()`.
  const id = fill.join('').replaceAll('#', 'c');
  // Spreads the colours evenly: three are placed at 0, 0.5 and 1. A list needs at least two, since
  // one would divide by zero.
  const stops = fill.map(
    (color, index) => `<stop offset="${index / (fill.length - 1)}" stop-color="${color}"/>`,
  );
  return `<linearGradient id="${id}" x2="0" y2="1">${stops.join('')}</linearGradient><path d="${path}" fill="url(#${id})" ${more}/>`;
}

export const line = (path: string, color: string, width: number, more = '') =>
  `<path d="${path}" fill="none" stroke="${color}" stroke-width="${round(width)}" stroke-linecap="round" stroke-linejoin="round" ${more}/>`;

export const circle = (x: number, y: number, radius: number, fill: string, more = '') =>
  `<circle cx="${round(x)}" cy="${round(y)}" r="${round(radius)}" fill="${fill}" ${more}/>`;

/** A radial gradient that fades out. */
export function glow(x: number, y: number, radius: number, color: string, strength: number) {
  // The strength is set on the circle and not in the gradient, so glows of one colour can share
  // this id at different strengths.
  const id = `glow${color.slice(1)}`;
  return `<radialGradient id="${id}"><stop stop-color="${color}"/><stop offset=".4" stop-color="${color}" stop-opacity=".4"/><stop offset="1" stop-color="${color}" stop-opacity="0"/></radialGradient>${circle(x, y, radius, `url(#${id})`, `opacity="${strength}"`)}`;
}

export function place(
  x: number,
  y: number,
  size: number,
  drawing: string,
  { turn = 0, isMirrored = false } = {},
): string {
  const scale = `${isMirrored ? -size.toFixed(3) : size.toFixed(3)} ${size.toFixed(3)}`;
  return `<g transform="translate(${round(x)} ${round(y)})rotate(${turn})scale(${scale})">${drawing}</g>`;
}
