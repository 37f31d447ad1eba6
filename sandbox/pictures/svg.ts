export interface Point {
  x: number;
  y: number;
}

/** Short numbers keep the pictures small. */
export const round = (value: number) => Math.round(value * 10) / 10;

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

/** A soft line through all points. */
export function smoothPath(points: readonly Point[]): string {
  const [first, ...rest] = points;
  if (!first) return '';
  let path = `M${round(first.x)} ${round(first.y)}`;
  let previous = first;
  for (const [index, point] of rest.entries()) {
    const next = rest[index + 1];
    const end = next ? { x: (point.x + next.x) / 2, y: (point.y + next.y) / 2 } : point;
    const control = index === 0 && !next ? previous : point;
    path += `Q${round(control.x)} ${round(control.y)} ${round(end.x)} ${round(end.y)}`;
    previous = point;
  }
  return path;
}

export function verticalGradient(id: string, colors: readonly string[]): string {
  const stops = colors
    .map(
      (color, index) =>
        `<stop offset="${round(index / (colors.length - 1))}" stop-color="${color}"/>`,
    )
    .join('');
  return `<linearGradient id="${id}" x2="0" y2="1">${stops}</linearGradient>`;
}
