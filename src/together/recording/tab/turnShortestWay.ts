/**
 * The next angle for a CSS rotation. From 10° to 350° it turns back by 20°, so the result can be outside of 0° to 360°.
 */
export function turnShortestWay(angle: number, heading: number): number {
  const difference = (((heading - angle) % 360) + 540) % 360;
  return angle + difference - 180;
}
