/*
 * Writes two text logs for each workout: one of its life, with status, positions and changed
 * figures, and one with bare position lines. The paths depend only on the workout's id, so the
 * logs can be forgotten without an open instance. The latest record is kept, since both the next
 * comparison and the closing entry use it.
 */
import { forgetLog, openFileLogger } from '#/platform/files/fileLogger';
import type { TrackPoint } from '#/platform/location/trackPoint';
import type { LocalActivityRecord } from './localActivity';

/** A debug log of one workout. The app never reads it. */
export class WorkoutLog {
  private readonly life;
  private readonly feed;

  constructor(private activity: LocalActivityRecord) {
    const [life, feed] = pathsOf(activity.id);
    this.life = openFileLogger(life);
    this.feed = openFileLogger(feed);
    this.life.write(`开始一个活动 ${JSON.stringify(activity)}`);
  }

  writeStatus(status: string): void {
    this.life.write(`更新活动状态 ${status}`);
  }

  writePosition(point: TrackPoint): void {
    const text = JSON.stringify(point);
    this.feed.writeLine(text);
    this.life.write(`新活动: ${text}`);
  }

  writeActivity(activity: LocalActivityRecord): void {
    const before = this.activity;
    this.activity = activity;
    const fields = Object.entries(activity) as [keyof LocalActivityRecord, unknown][];
    // Compares with `!==`, so a `Date` counts as unchanged only while it is the same object.
    const changed = fields.filter(([field, value]) => value !== before[field]);
    this.life.write(`更新活动 ${JSON.stringify(Object.fromEntries(changed))}`);
  }

  end(): void {
    this.life.write(`结束活动 ${JSON.stringify(this.activity)}`);
  }
}

export function forgetWorkoutLog(activityId: string): void {
  for (const path of pathsOf(activityId)) forgetLog(path);
}

const pathsOf = (id: string) => [`logging/activity/${id}`, `data/feed/${id}`] as const;
