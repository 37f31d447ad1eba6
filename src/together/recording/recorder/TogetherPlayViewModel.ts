import { AppException } from '#/data/errors';
import { registerAppLifecycleObserver } from '#/navigation/appLifecycle';
import { EventBroadcaster } from '#/platform/location/eventBroadcaster';
import { locationTracker } from '#/platform/location/locationTracker';
import { createEmptyTrackPoint, type TrackPoint } from '#/platform/location/trackPoint';
import {
  askForSteps,
  startStepCounting,
  stepStream,
  stopStepCounting,
} from '#/platform/steps/stepCounter';
import { keepScreenOn } from '#/platform/wakeLock/keepScreenOn';
import { tellChange } from '#/services/changes';
import { getService } from '#/services/locator';
import { ValueNotifier } from '#/services/notifier';
import { UserProfileStore } from '#/services/userProfileStore';
import { usedRoute } from '#/together/route/shared/routeChoice';
import { currentTeam } from '#/together/team/shared/currentTeam';
import { askInConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { runActionWithErrorToast } from '#/widgets/toast/runActionWithErrorToast';
import { showLoadingWhile, showTextToast, showToastWithOptions } from '#/widgets/toast/toasts';
import { openPlayDetail } from '../routes';
import type { ActivityRepository } from '../store/ActivityRepository';
import type { LocalActivityRecord, RecordingEvent } from '../store/localActivity';
import { readWay } from '../store/readWay';
import { keepUploading, syncLocalActivity } from '../store/syncLocalActivity';
import { forgetWorkoutLog } from '../store/WorkoutLog';
import { profileBodyInfoFromProfile } from './bodyInfo';
import { ElapsedClock } from './ElapsedClock';
import { filterGpsPoint, goodAccuracy } from './filterGpsPoint';
import { isActivityLongEnough } from './metrics';
import { RecordedWorkout } from './RecordedWorkout';
import {
  canHaveMoved,
  findGapAfter,
  findGapSince,
  maxSearchMs,
  type RecordingGap,
} from './recordingGap';
import { type RecordingStatus, refuseCommand, type WorkoutCommand } from './recordingStatus';
import { takeRecordingLock } from './takeRecordingLock';

/** A GPS fix younger than this is used as the starting point. */
const newPositionMs = 3000;

/**
 * Records the workouts of one user, independent of the open page. Get it with `takePlayViewModel`. Pages watch its
 * values and call its commands. A command that isn't allowed in the current status throws an `AppException`.
 */
export class TogetherPlayViewModel {
  readonly status = new ValueNotifier<RecordingStatus>('none');
  /** Set from the countdown to the end, with the latest figures. */
  readonly currentActivity = new ValueNotifier<LocalActivityRecord | undefined>(undefined);
  /** The latest accepted position. Empty at first. */
  readonly position = new ValueNotifier<TrackPoint>(createEmptyTrackPoint(new Date()));
  /** Emits each new point of the track. */
  readonly acceptedPoints = new EventBroadcaster<TrackPoint>();
  /** True while the map shows the whole route instead of the user's position. */
  readonly routePreview = new ValueNotifier(false);
  /** The last gap in the recording. The view that shows it resets it. */
  readonly gap = new ValueNotifier<RecordingGap | undefined>(undefined);
  /** True while writing to the phone fails. Writes are retried. */
  readonly isStoreFailing = new ValueNotifier(false);
  /** True while the user sees the map of the workout. */
  isInSight = false;

  private readonly clock = new ElapsedClock();
  private readonly stops: (() => void)[];
  private workout: RecordedWorkout | undefined;
  private letOthersRecord: (() => void) | undefined;
  private letScreenRest: (() => void) | undefined;
  /** True while a dialog about the start or the stop is open. */
  private isDeciding = false;
  private hasLeft = false;
  private hiddenSince: Date | undefined;
  /** True after a gap, until the phone knows its position again. A pause meanwhile leaves the section open for it. */
  private isSearching = false;
  private readonly located = new EventBroadcaster<void>();
  /** The duration of the workout when the gap began. */
  private gapStart = 0;
  /** The first pause during the search. */
  private pausedAt: Date | undefined;

  constructor(readonly repository: ActivityRepository) {
    this.stops = [
      locationTracker.points.listen(this.acceptPositionFromTracker),
      stepStream.listen(this.addSteps),
      this.elapsed.subscribe(() =>
        this.workout?.update({ type: 'time', duration: this.elapsed.getValue() }),
      ),
      registerAppLifecycleObserver({
        onAppPaused: () => this.beginGap(),
        onAppResumed: () => this.endGap(),
      }),
      this.isStoreFailing.subscribe(() => {
        if (this.isStoreFailing.getValue()) showTextToast('运动记录存不进手机，请检查存储空间');
      }),
      keepUploading(repository),
    ];
    const { newestPoint } = locationTracker;
    if (newestPoint) this.acceptPositionFromTracker(newestPoint);
  }

  /** In milliseconds, without pauses. */
  get elapsed(): ValueNotifier<number> {
    return this.clock.elapsed;
  }

  /** Call when the tab with the map is selected or left. During a workout, the position is always tracked. */
  setShown(isShown: boolean): void {
    if (isShown) {
      void locationTracker.start();
      locationTracker.writeLog('进入前台---开始位置监听');
    } else if (this.status.getValue() !== 'ongoing') {
      locationTracker.stop();
      locationTracker.writeLog('进入后台&非运动中---停止位置监听');
    }
  }

  /** During a workout, while the user sees its map or no page at all. */
  get isUserBusy(): boolean {
    const isAway = document.visibilityState === 'hidden';
    return this.status.getValue() !== 'none' && (this.isInSight || isAway);
  }

  /** The track so far, in sections. `acceptedPoints` emits later points. */
  async readWay(): Promise<TrackPoint[][]> {
    if (!this.workout) return [];
    await this.workout.flush().catch(() => {});
    return readWay(await this.repository.listEvents(this.workout.activity.id));
  }

  /**
   * Starts the countdown, for a new workout or for an unfinished one. Call it during a tap. Resolves with false when
   * `checkPermissions` does.
   */
  async requestWorkoutStart(checkPermissions = async () => true): Promise<boolean> {
    if (this.isDeciding || this.workout) return false;
    this.isDeciding = true;
    void askForSteps();
    await runActionWithErrorToast(() => this.startAfterChecks(checkPermissions), {
      onDone: () => {
        this.isDeciding = false;
        if (!this.workout) this.endHolding();
      },
    });
    return this.workout !== undefined;
  }

  private async startAfterChecks(checkPermissions: () => Promise<boolean>): Promise<void> {
    if (!(await checkPermissions())) return;
    if (!locationTracker.newestPoint) {
      throw new AppException('未获取到当前位置信息，无法开始运动');
    }
    this.letOthersRecord = await takeRecordingLock(this.repository.userId);
    if (!this.letOthersRecord) throw new AppException('另一个窗口正在记录运动，请回到那里继续');

    const activity = await this.chooseActivity();
    if (!activity) return;
    const events = await this.repository.listEvents(activity.id);
    if (this.hasLeft) return;
    this.workout = new RecordedWorkout(
      this.repository,
      activity,
      this.currentActivity,
      this.isStoreFailing,
    );
    this.clock.reset(activity.duration);
    this.gap.setValue(findGapAfter(events));
    this.status.setValue('readying');
  }

  /** Lets the user choose between an unfinished workout and a new one. Undefined when they cancel. */
  private async chooseActivity(): Promise<LocalActivityRecord | undefined> {
    const found = await this.repository.findLatestUnfinishedActivity();
    if (found) {
      const isWorthKeeping = isActivityLongEnough(found);
      const answer = await askInConfirmDialog('存在上次未完成的运动，是否继续', {
        message: isWorthKeeping ? '开始新运动，上次的记录也会保存' : '',
        cancelText: '开始新运动',
        confirmText: '继续运动',
      });
      if (!answer) return undefined;
      if (answer === 'right') return found;
      await this.endUnfinished(found, isWorthKeeping);
    }
    return this.hasLeft ? undefined : this.repository.createLocalActivity();
  }

  private async endUnfinished(found: LocalActivityRecord, isWorthKeeping: boolean): Promise<void> {
    if (isWorthKeeping) {
      await this.repository.finishLocalActivity(found);
      void this.send(found.id);
    } else {
      await this.repository.deleteLocalActivity(found.id);
      forgetWorkoutLog(found.id);
    }
  }

  /** Call at the end of the countdown. */
  beginWorkoutAfterCountdown(): void {
    const workout = this.allow('begin');
    void locationTracker.start();
    this.letScreenRest = keepScreenOn();
    this.goOn(workout, workout.activity.duration > 0 ? 'resume' : 'start');
  }

  pauseWorkout(): void {
    this.allow('pause');
    this.clock.stop();
    stopStepCounting();
    this.status.setValue('suspend');
    if (this.isSearching) this.pausedAt ??= new Date();
    else this.endSection();
  }

  private endSection(): void {
    this.isSearching = false;
    this.pausedAt = undefined;
    this.workout?.update({ type: 'pause' });
    this.workout?.note(happenedNow('pause'));
  }

  /** Call it during a tap. */
  resumeWorkout(): void {
    const workout = this.allow('resume');
    void askForSteps();
    this.goOn(workout, 'resume');
  }

  private goOn(workout: RecordedWorkout, type: 'start' | 'resume'): void {
    startStepCounting();
    this.clock.start();
    this.status.setValue('ongoing');
    if (this.isSearching) return;
    workout.note(happenedNow(type));
    const point = this.position.getValue();
    // An inaccurate starting point would add a false distance to the first segment.
    if (isExact(point)) this.addPosition(point);
  }

  /** Asks for confirmation. When the user cancels, the workout stays paused. */
  async stopWorkout(): Promise<void> {
    const workout = this.allow('stop');
    if (this.isDeciding) return;
    this.isDeciding = true;
    try {
      if (this.isSearching) {
        await showLoadingWhile('定位中…', this.located.waitForNext(maxSearchMs));
      }
      if (this.status.getValue() !== 'suspend') return;
      const question = isActivityLongEnough(workout.activity)
        ? '确定结束吗?'
        : '本次运动时间或者距离过短，无法保存记录，确定结束吗?';
      const texts = { cancelText: '确定结束', confirmText: '继续运动' };
      const answer = await askInConfirmDialog(question, texts);
      if (!answer || this.workout !== workout) return;
      if (answer === 'right') this.resumeWorkout();
      else await runActionWithErrorToast(() => this.endWorkout(workout));
    } finally {
      this.isDeciding = false;
    }
  }

  private async endWorkout(workout: RecordedWorkout): Promise<void> {
    const { id } = workout.activity;
    if (this.isSearching) this.endSection();
    if (!isActivityLongEnough(workout.activity)) {
      await workout.discard();
      this.resetRecordingToNone();
      return;
    }
    await workout.finish();
    void this.send(id);
    this.resetRecordingToNone();
    void openPlayDetail({ activityId: id });
  }

  /** Also tells lists about the new workout, uploaded or not. */
  private async send(id: string): Promise<void> {
    tellChange('workout', id);
    const hasArrived = await syncLocalActivity(this.repository, id);
    if (hasArrived || this.hasLeft) return;
    // The page of the workout opens at this moment: show the toast for longer.
    showToastWithOptions({ text: '运动已保存在手机里，还没有上传', duration: 3000 });
  }

  /** Call at the log-out. An unfinished workout can be continued after the next log-in. */
  async leave(): Promise<void> {
    if (this.status.getValue() === 'ongoing') this.pauseWorkout();
    if (this.isSearching) this.endSection();
    this.hasLeft = true;
    const { workout } = this;
    for (const stop of this.stops) stop();
    locationTracker.stop();
    try {
      await workout?.flush();
    } finally {
      this.resetRecordingToNone();
    }
  }

  private resetRecordingToNone(): void {
    this.workout = undefined;
    this.endHolding();
    this.status.setValue('none');
    this.currentActivity.setValue(undefined);
    this.clock.reset();
    this.routePreview.setValue(false);
    // A team keeps its route.
    if (!currentTeam.getValue()) usedRoute.setValue(undefined);
  }

  /** Releases the recording lock and the screen lock. */
  private endHolding(): void {
    this.letOthersRecord?.();
    this.letOthersRecord = undefined;
    this.letScreenRest?.();
    this.letScreenRest = undefined;
  }

  private allow(command: WorkoutCommand): RecordedWorkout {
    const refusal = refuseCommand(command, this.status.getValue());
    if (refusal || !this.workout) throw new AppException(refusal ?? '活动不存在');
    return this.workout;
  }

  private readonly acceptPositionFromTracker = (point: TrackPoint): void => {
    this.clock.look();
    const status = this.status.getValue();
    const { isAccepted, remarks } = filterGpsPoint(point, {
      status: this.isSearching ? 'ongoing' : status,
      elapsedSeconds: Math.floor(this.elapsed.getValue() / 1000),
      previous: this.position.getValue(),
    });
    for (const remark of remarks) locationTracker.writeLog(remark);
    if (isAccepted) this.endSearch(point);
    // At rest, exact positions are dropped, too.
    else if (isExact(point)) this.endSearch(this.position.getValue());
    if (!isAccepted) return;
    this.position.setValue(point);
    // Don't connect the new position to the track from before the app was killed.
    if (status !== 'readying') {
      this.workout?.note({ type: 'changeLocation', time: new Date(), point });
    }
    if (status === 'ongoing') this.addPosition(point);
  };

  private addPosition(point: TrackPoint): void {
    this.workout?.update({ type: 'position', point, now: Date.now(), body: readBodyInfo() });
    this.acceptedPoints.emit(point);
  }

  private readonly addSteps = (count: number): void => {
    if (this.status.getValue() !== 'ongoing') return;
    this.workout?.update({ type: 'steps', count, now: Date.now(), body: readBodyInfo() });
  };

  /** Takes the first position after a gap. The way since then counts, unless it can only be a ride during a pause. */
  private endSearch(point: TrackPoint): void {
    const { workout, pausedAt } = this;
    if (!workout || !this.isSearching) return;
    this.isSearching = false;
    const last = this.position.getValue();
    const recordedMs = this.elapsed.getValue() - this.gapStart;
    const isInReach = canHaveMoved(last, point, recordedMs, workout.activity.maxSpeed);
    // The phone was locked before it knew where the section begins.
    if (!workout.lastPoint && isInReach) this.addLate(last, Date.now() - recordedMs);
    if (pausedAt) {
      const isFoundSoon = Date.now() - pausedAt.getTime() < maxSearchMs;
      if (workout.lastPoint && (isFoundSoon || isInReach)) {
        this.addLate(point, workout.lastPoint.time.getTime() + recordedMs);
      }
      this.endSection();
      if (this.status.getValue() === 'ongoing') workout.note(happenedNow('resume'));
    }
    this.located.emit();
  }

  private addLate(point: TrackPoint, time: number): void {
    const late = { ...point, time: new Date(time) };
    this.workout?.note({ type: 'changeLocation', time: new Date(), point: late });
    this.addPosition(late);
  }

  private beginGap(): void {
    // The page may be killed next: save the current time.
    this.clock.look();
    this.hiddenSince ??= new Date();
    if (!this.isSearching) this.gapStart = this.elapsed.getValue();
  }

  private endGap(): void {
    this.clock.look();
    const gap = this.hiddenSince && findGapSince(this.hiddenSince, true);
    this.hiddenSince = undefined;
    // The workout may have begun in the background, after the countdown.
    if (!gap || this.status.getValue() !== 'ongoing') return;
    this.gap.setValue(gap);
    this.isSearching = true;
  }
}

const isExact = ({ time, accuracy }: TrackPoint): boolean =>
  Date.now() - time.getTime() < newPositionMs && accuracy <= goodAccuracy;

const happenedNow = (type: 'start' | 'pause' | 'resume'): RecordingEvent => ({
  type,
  time: new Date(),
});

/** From the latest profile. */
const readBodyInfo = () =>
  profileBodyInfoFromProfile(getService(UserProfileStore).getCurrentUserProfile());
