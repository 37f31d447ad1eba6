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
import { showTextToast, showToastWithOptions } from '#/widgets/toast/toasts';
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
import { type RecordingStatus, refuseCommand, type WorkoutCommand } from './recordingStatus';
import { takeRecordingLock } from './takeRecordingLock';

/** Positions are missing from then: the page wasn't before the person. */
export interface RecordingGap {
  from: Date;
  until: Date;
  /** The workout went on, with a straight way. False when the phone had ended the app. */
  isCounted: boolean;
}

/** Whoever starts now is still there. */
const newPositionMs = 3000;
/** Whoever only looks at a message doesn't miss anything. */
const shortestGapMs = 10_000;

/**
 * Records the workouts of one person, whatever pages they look at meanwhile. Take it with
 * `takePlayViewModel`; pages watch its values and give the commands. A command at the wrong time fails
 * with an `AppException`.
 */
export class TogetherPlayViewModel {
  readonly status = new ValueNotifier<RecordingStatus>('none');
  /** With its newest figures, from the countdown to the end. */
  readonly currentActivity = new ValueNotifier<LocalActivityRecord | undefined>(undefined);
  /** The newest one that is good enough; an empty one at first. */
  readonly position = new ValueNotifier<TrackPoint>(createEmptyTrackPoint(new Date()));
  readonly acceptedPoints = new EventBroadcaster<TrackPoint>();
  /** The map shows the whole route instead of the person. */
  readonly routePreview = new ValueNotifier(false);
  /** What the last workout lacks. Whoever has told it sets it back. */
  readonly gap = new ValueNotifier<RecordingGap | undefined>(undefined);
  /** The phone doesn't take what it should keep; it's tried again and again. */
  readonly isStoreFailing = new ValueNotifier(false);

  private readonly clock = new ElapsedClock();
  private readonly stops: (() => void)[];
  private workout: RecordedWorkout | undefined;
  private letOthersRecord: (() => void) | undefined;
  private letScreenRest: (() => void) | undefined;
  /** A start or a stop waits for an answer. */
  private isDeciding = false;
  private hasLeft = false;
  private hiddenSince: Date | undefined;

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

  /** Milliseconds, without the pauses. */
  get elapsed(): ValueNotifier<number> {
    return this.clock.elapsed;
  }

  /** Positions are followed while the tab with the map is selected, and during a workout in any case. */
  setShown(isShown: boolean): void {
    if (isShown) {
      void locationTracker.start();
      locationTracker.writeLog('进入前台---开始位置监听');
    } else if (this.status.getValue() !== 'ongoing') {
      locationTracker.stop();
      locationTracker.writeLog('进入后台&非运动中---停止位置监听');
    }
  }

  /** The way so far, in stretches; what comes later is told by `acceptedPoints`. */
  async readWay(): Promise<TrackPoint[][]> {
    if (!this.workout) return [];
    await this.workout.flush().catch(() => {});
    return readWay(await this.repository.listEvents(this.workout.activity.id));
  }

  /**
   * Begins the countdown, with the workout that was never ended if the person likes. Call it in answer to
   * a tap. `checkPermissions` is false when the person is shown what the phone must allow first.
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

  /** The one that was never ended or a new one, as the person likes. None when they go back. */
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

  /** For the end of the countdown. */
  beginWorkoutAfterCountdown(): void {
    const workout = this.allow('begin');
    void locationTracker.start();
    this.letScreenRest = keepScreenOn();
    this.goOn(workout, workout.activity.duration > 0 ? 'resume' : 'start');
  }

  pauseWorkout(): void {
    const workout = this.allow('pause');
    this.clock.stop();
    stopStepCounting();
    this.status.setValue('suspend');
    workout.update({ type: 'pause' });
    workout.note(happenedNow('pause'));
  }

  /** Call it in answer to a tap. */
  resumeWorkout(): void {
    const workout = this.allow('resume');
    void askForSteps();
    this.goOn(workout, 'resume');
  }

  private goOn(workout: RecordedWorkout, type: 'start' | 'resume'): void {
    startStepCounting();
    this.clock.start();
    this.status.setValue('ongoing');
    workout.note(happenedNow(type));
    const point = this.position.getValue();
    const isNew = Date.now() - point.time.getTime() < newPositionMs;
    // From a worse one the first step could be as long as a street.
    const isExact = isNew && point.accuracy <= goodAccuracy;
    if (isExact) workout.update({ type: 'position', point, body: readBodyInfo() });
  }

  /** Asks whether the person really means it. Without an answer the workout stays paused. */
  async stopWorkout(): Promise<void> {
    const workout = this.allow('stop');
    if (this.isDeciding) return;
    this.isDeciding = true;
    try {
      const isWorthKeeping = isActivityLongEnough(workout.activity);
      const question = isWorthKeeping
        ? '确定结束吗?'
        : '本次运动时间或者距离过短，无法保存记录，确定结束吗?';
      const texts = { cancelText: '确定结束', confirmText: '继续运动' };
      const answer = await askInConfirmDialog(question, texts);
      if (!answer || this.workout !== workout) return;
      if (answer === 'right') this.resumeWorkout();
      else await runActionWithErrorToast(() => this.endWorkout(workout, isWorthKeeping));
    } finally {
      this.isDeciding = false;
    }
  }

  private async endWorkout(workout: RecordedWorkout, isWorthKeeping: boolean): Promise<void> {
    const { id } = workout.activity;
    if (!isWorthKeeping) {
      await workout.discard();
      this.resetRecordingToNone();
      return;
    }
    await workout.finish();
    void this.send(id);
    this.resetRecordingToNone();
    void openPlayDetail({ activityId: id });
  }

  /** Lists show the workout from now on, wherever it is. */
  private async send(id: string): Promise<void> {
    tellChange('workout', id);
    const hasArrived = await syncLocalActivity(this.repository, id);
    if (hasArrived || this.hasLeft) return;
    // The page of the workout is just opening.
    showToastWithOptions({ text: '运动已保存在手机里，还没有上传', duration: 3000 });
  }

  /** For the end of the session. An unfinished workout can be continued after the next one's begin. */
  async leave(): Promise<void> {
    if (this.status.getValue() === 'ongoing') this.pauseWorkout();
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
    // A team goes on along its route.
    if (!currentTeam.getValue()) usedRoute.setValue(undefined);
  }

  /** Other tabs may record, and the screen may go dark. */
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
      status,
      elapsedSeconds: Math.floor(this.elapsed.getValue() / 1000),
      previous: this.position.getValue(),
    });
    for (const remark of remarks) locationTracker.writeLog(remark);
    if (!isAccepted) return;
    this.position.setValue(point);
    // Before a killed workout goes on, its last stretch is still open: it would lead through the gap.
    if (status !== 'readying') {
      this.workout?.note({ type: 'changeLocation', time: new Date(), point });
    }
    if (status === 'ongoing') {
      this.workout?.update({ type: 'position', point, body: readBodyInfo() });
    }
    this.acceptedPoints.emit(point);
  };

  private readonly addSteps = (count: number): void => {
    if (this.status.getValue() !== 'ongoing') return;
    this.workout?.update({ type: 'steps', count, now: Date.now(), body: readBodyInfo() });
  };

  private beginGap(): void {
    // The page may not live on.
    this.clock.look();
    if (this.status.getValue() === 'ongoing') this.hiddenSince ??= new Date();
  }

  private endGap(): void {
    this.clock.look();
    const gap = this.hiddenSince && findGapSince(this.hiddenSince, true);
    this.hiddenSince = undefined;
    if (gap) this.gap.setValue(gap);
  }
}

function findGapSince(from: Date, isCounted: boolean): RecordingGap | undefined {
  const until = new Date();
  const isShort = until.getTime() - from.getTime() < shortestGapMs;
  return isShort ? undefined : { from, until, isCounted };
}

/** What the phone has missed since it ended the app. Whoever had paused misses nothing. */
function findGapAfter(events: readonly RecordingEvent[]): RecordingGap | undefined {
  const last = events.at(-1);
  const command = events.findLast(({ type }) => type !== 'changeLocation');
  return last && command?.type !== 'pause' ? findGapSince(last.time, false) : undefined;
}

const happenedNow = (type: 'start' | 'pause' | 'resume'): RecordingEvent => ({
  type,
  time: new Date(),
});

/** As the person has told it last. */
const readBodyInfo = () =>
  profileBodyInfoFromProfile(getService(UserProfileStore).getCurrentUserProfile());
