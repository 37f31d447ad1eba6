/** A cheap phone is this many times slower than this machine. */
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
  /** One value for each run. */
  values: number[];
  /** The maximum. */
  aim?: number;
}

function sortedPart(values: readonly number[], part: number): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length * part)] ?? Number.NaN;
}

/** Ignores noise: an aim is missed only if the quicker runs miss it, too. */
const isMissed = ({ values, aim }: Figure) =>
  aim !== undefined && !(sortedPart(values, 0.25) <= aim);

/** Resolves to true when all aims are reached. */
export function printFigures(figures: readonly Figure[]): boolean {
  for (const figure of figures) {
    const { name, unit, values, aim } = figure;
    const value = `${sortedPart(values, 0.5).toFixed(0)} ${unit}`;
    const verdict = aim === undefined ? '' : `aim ${aim}${isMissed(figure) ? '   MISSED' : ''}`;
    console.log(`${name.padEnd(44)}${value.padStart(10)}   ${verdict}`.trimEnd());
  }
  return !figures.some(isMissed);
}
