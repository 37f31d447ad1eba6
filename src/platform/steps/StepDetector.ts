/** Metres per second squared. */
const gravity = 9.81;
const smallestSwing = 0.7;
/** How long it takes to follow a change: the one follows a foot, the other only how the phone lies. */
const footMs = 58;
const restMs = 825;
/** Nobody steps faster, and a step that comes later begins a new walk. */
const shortestStepMs = 280;
const longestStepMs = 1500;
/** A phone that is picked up swings too, but not so often. */
const stepsOfWalk = 6;

/** Finds steps in how a phone is shaken, wherever it is carried and however often it measures. */
export class StepDetector {
  private foot = gravity;
  private rest = gravity;
  private isUp = false;
  private lastTime: number | undefined;
  private lastStep = Number.NEGATIVE_INFINITY;
  private stepsInRow = 0;

  /** Returns the new steps: those that begin a walk come together once it is one. */
  add(x: number, y: number, z: number, time: number): number {
    const span = time - (this.lastTime ?? time);
    this.lastTime = time;
    const strength = Math.hypot(x, y, z);
    this.foot += (strength - this.foot) * (1 - Math.exp(-span / footMs));
    this.rest += (strength - this.rest) * (1 - Math.exp(-span / restMs));
    const swing = this.foot - this.rest;
    if (swing < 0) this.isUp = false;
    if (swing <= smallestSwing || this.isUp) return 0;

    this.isUp = true;
    const pause = time - this.lastStep;
    if (pause <= shortestStepMs) return 0;
    this.lastStep = time;
    this.stepsInRow = pause < longestStepMs ? this.stepsInRow + 1 : 1;
    if (this.stepsInRow < stepsOfWalk) return 0;
    return this.stepsInRow === stepsOfWalk ? stepsOfWalk : 1;
  }
}
