/** How far somebody on the map is away. */
export const describeNearness = (metres: number) =>
  metres > 1000 ? `${(metres / 1000).toFixed(1)}km` : `${Math.floor(metres)}m`;
