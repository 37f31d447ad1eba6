/** How far somebody on the map is away. */
export const describeNearness = (metres: number, decimals = 1) =>
  metres > 1000 ? `${(metres / 1000).toFixed(decimals)}km` : `${Math.floor(metres)}m`;
