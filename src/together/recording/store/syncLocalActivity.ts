import { togetherClient } from '#/data/clients';
import { ApiCallError, ErrorCode, isRefusal } from '#/data/errors';
import { describeRpcError } from '#/data/viewState';
import { registerAppLifecycleObserver } from '#/navigation/appLifecycle';
import { type FileLogger, formatLogDate, openFileLogger } from '#/platform/files/fileLogger';
import { ActivityType } from '#/proto/gen/together_pb';
import { tellChange } from '#/services/changes';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import type { ActivityRepository } from './ActivityRepository';
import { buildLocalActivitySummary, recordingEventToProtoEvent } from './activityMessages';

/** Six hours are a megabyte, and the network may be slow. */
const uploadTimeoutMs = 60_000;

const running = new Map<string, Promise<boolean>>();
/** Reasons of refused uploads, by workout. These are retried only when the user asks. */
const refusals = new Map<string, string>();

/** The reason as a text for the user. */
export const findRefusal = (id: string): string | undefined => refusals.get(id);

/**
 * Uploads a finished workout. Resolves with true after a success. A second call during the upload gets the same result.
 */
export function syncLocalActivity(repository: ActivityRepository, id: string): Promise<boolean> {
  const upload = running.get(id) ?? send(repository, id).finally(() => running.delete(id));
  running.set(id, upload);
  return upload;
}

/** Retries uploads when the network is back or the app is in front again, until the returned function is called. */
export function keepUploading(repository: ActivityRepository): () => void {
  const sendWaiting = () => void uploadWaiting(repository);
  window.addEventListener('online', sendWaiting);
  const stopObserving = registerAppLifecycleObserver({ onAppResumed: sendWaiting });
  return () => {
    window.removeEventListener('online', sendWaiting);
    stopObserving();
  };
}

export async function uploadWaiting(repository: ActivityRepository): Promise<void> {
  try {
    for (const { id } of await repository.listUnsyncedLocalActivities()) {
      if (!refusals.has(id)) await syncLocalActivity(repository, id);
    }
  } catch (error) {
    console.debug('unsent workouts not readable:', error);
  }
}

async function send(repository: ActivityRepository, id: string): Promise<boolean> {
  try {
    const activity = await repository.findLocalActivity(id);
    if (!activity?.finished || activity.syncStatus === 'synced') return false;
    const events = await repository.listEvents(id);
    // Another user may have logged in meanwhile.
    const person = getService(UserProfileStore).getCurrentUserProfile()?.id;
    if (person !== repository.userId) return false;

    const logger = openUploadLogger();
    logger.write(`上传活动: ${JSON.stringify(activity)}, 事件数量: ${events.length}`);
    const activitySummary = buildLocalActivitySummary(activity);
    activitySummary.accumulatedTotalDistanceMeters = activity.totalDistanceMeter;
    const request = {
      activitySummary,
      activityType: ActivityType.RUNNING,
      localActivity: { localId: id, events: events.map(recordingEventToProtoEvent) },
    };
    const answer = await togetherClient().callUploadLocalActivity(request, {
      timeoutMs: uploadTimeoutMs,
    });
    logger.write(`上传成功: ${id}`);
    await repository.markSynced(id, answer.activity?.id ?? '');
    tellChange('workout', id);
    return true;
  } catch (error) {
    // After an expired session, the next log-in sends it.
    const isExpired = error instanceof ApiCallError && error.code === ErrorCode.sessionExpired;
    if (isRefusal(error) && !isExpired) refusals.set(id, describeRpcError(error));
    else refusals.delete(id);
    console.debug('workout not sent:', id, error);
    return false;
  }
}

const openUploadLogger = (): FileLogger =>
  openFileLogger(`logging/upload/${formatLogDate(new Date())}`);
