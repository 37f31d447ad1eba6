/** Metres per second squared. */
const gravity = 9.81;
const minSwing = 0.7;
/** Time constants of two low-pass filters: the fast one follows a step, the slow one only the position of the phone. */
const fastFilterMs = 58;
const slowFilterMs = 825;
/** Two steps are never closer than the min. After the max a new walk begins. */
const minStepMs = 280;
const maxStepMs = 1500;
/** Fewer steps in a row don't count: a phone that is picked up swings, too. */
const minStepsOfWalk = 6;

/** Counts steps by the acceleration, in any position of the phone and at any sample rate. */
export class StepDetector {
  private fastAverage = gravity;
  private slowAverage = gravity;
  private isUp = false;
  private lastTime: number | undefined;
  private lastStep = Number.NEGATIVE_INFINITY;
  private stepsInRow = 0;

  /**
   * Returns the number of new steps. The first steps of a walk are returned together, as soon as there are enough of
   * them.
   */
  add(x: number, y: number, z: number, time: number): number {
    const span = time - (this.lastTime ?? time);
    this.lastTime = time;
    const strength = Math.hypot(x, y, z);
    this.fastAverage += (strength - this.fastAverage) * (1 - Math.exp(-span / fastFilterMs));
    this.slowAverage += (strength - this.slowAverage) * (1 - Math.exp(-span / slowFilterMs));
    const swing = this.fastAverage - this.slowAverage;
    if (swing < 0) this.isUp = false;
    if (swing <= minSwing || this.isUp) return 0;

    this.isUp = true;
    const pause = time - this.lastStep;
    if (pause <= minStepMs) return 0;
    this.lastStep = time;
    this.stepsInRow = pause < maxStepMs ? this.stepsInRow + 1 : 1;
    if (this.stepsInRow < minStepsOfWalk) return 0;
    return this.stepsInRow === minStepsOfWalk ? minStepsOfWalk : 1;
  }
}
