/*
 * Sends the figures of an ongoing workout to the backend, again and again, while the user has a
 * team. Changes of the workout status and of `currentTeam` both lead to `follow`, which starts or
 * stops a chain of timers. A round of this chain sends a report, asks how long to wait and then
 * sets the timer for the next round. Starting and stopping both begin a new order in `rounds`, so
 * a chain that is still waiting for its interval ends there.
 */
import { teamClient } from '#/data/clients';
import { LoadOrder } from '#/data/LoadOrder';
import { wrapAsViewState } from '#/data/viewState';
import type { WorkoutWatch } from '#/together/recording/shared/workoutWatch';
import { currentTeam } from './shared/currentTeam';
import { loadSummaryInterval } from './summaryInterval';

/** Reports the workout to the user's team, from the start or from the moment when the user joins a team. */
export class WorkoutReports {
  private readonly rounds = new LoadOrder();
  private isReporting = false;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private readonly stops: (() => void)[];

  constructor(private readonly workout: WorkoutWatch) {
    this.stops = [workout.status.subscribe(this.follow), currentTeam.subscribe(this.follow)];
  }

  dispose(): void {
    for (const stop of this.stops) stop();
    clearTimeout(this.timer);
    this.rounds.dispose();
  }

  private readonly follow = (): void => {
    const isOngoing = this.workout.status.getValue() === 'ongoing';
    const isReporting = isOngoing && currentTeam.getValue() !== undefined;
    // A move from one team straight to another changes nothing here: the chain goes on, and
    // `report` reads the new team.
    if (isReporting === this.isReporting) return;
    this.isReporting = isReporting;
    const isCurrent = this.rounds.begin();
    clearTimeout(this.timer);
    if (isReporting) void this.reportOnAndOn(isCurrent);
  };

  private async reportOnAndOn(isCurrent: () => boolean): Promise<void> {
    // Not awaited, so a slow answer doesn't put off the next round.
    void this.report();
    const seconds = await loadSummaryInterval();
    // Clearing the timer can't stop a round that is waiting for the interval, as its timer isn't
    // set yet.
    if (!isCurrent()) return;
    this.timer = setTimeout(() => void this.reportOnAndOn(isCurrent), seconds * 1000);
  }

  /** No retry: the next report contains the same figures. */
  private async report(): Promise<void> {
    const team = currentTeam.getValue();
    const activity = this.workout.currentActivity.getValue();
    if (!team || !activity) return;
    // `BigInt` throws for a fraction, so the seconds are rounded down first: a duration of 61,500
    // is sent as 61.
    await wrapAsViewState(
      teamClient().callUpdateActivitySummary({
        teamId: team.id,
        distanceMeters: activity.totalDistanceMeter,
        workKilojoules: activity.activeCalories,
        duration: { seconds: BigInt(Math.floor(activity.duration / 1000)) },
        stepCount: Math.floor(activity.totalStepCount),
      }),
    );
  }
}
