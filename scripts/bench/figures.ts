/** How much slower than this machine a cheap phone is. */
export const slowdown = 4;

export const phone = {
  viewport: { width: 375, height: 812 },
  deviceScaleFactor: 2,
  isMobile: true,
  hasTouch: true,
  locale: 'zh-CN',
};

export interface Figure {
  name: string;
  unit: string;
  /** One for each run. */
  values: number[];
  /** It may be as high as this. */
  aim?: number;
}

function sortedPart(values: readonly number[], part: number): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length * part)] ?? Number.NaN;
}

/** By more than the noise: the quicker runs miss the aim too. */
const isMissed = ({ values, aim }: Figure) =>
  aim !== undefined && !(sortedPart(values, 0.25) <= aim);

/** Resolves with whether every aim is reached. */
export function printFigures(figures: readonly Figure[]): boolean {
  for (const figure of figures) {
    const { name, unit, values, aim } = figure;
    const value = `${sortedPart(values, 0.5).toFixed(0)} ${unit}`;
    const verdict = aim === undefined ? '' : `aim ${aim}${isMissed(figure) ? '   MISSED' : ''}`;
    console.log(`${name.padEnd(44)}${value.padStart(10)}   ${verdict}`.trimEnd());
  }
  return !figures.some(isMissed);
}
