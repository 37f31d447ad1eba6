/**
 * The next angle of something that turns with the phone: from 10° to 350° it goes back by 20°. It grows
 * beyond a full turn, so that a transition never runs the long way round.
 */
export function turnShortestWay(angle: number, heading: number): number {
  const difference = (((heading - angle) % 360) + 540) % 360;
  return angle + difference - 180;
}
