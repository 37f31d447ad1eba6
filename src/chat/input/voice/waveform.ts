export const barCount = 13;

const highest = 0.95;
const quiet = 0.2;

/** Heights of the bars. Some randomness keeps them moving in silence. */
export function drawWaveform(levels: readonly number[], random = Math.random): number[] {
  const loudest = levels.indexOf(Math.max(...levels));
  return levels.map((level, place) => {
    if (place === loudest) return Math.max(level, highest);
    return level < quiet ? random() / 2.5 : level * Math.max(random(), 0.5);
  });
}
