/*
 * Keeps one live session in a module variable and hands it to later callers, until the log-out
 * handler leaves it and clears the variable.
 */
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { AppSession } from '#/services/session';
import { UserProfileStore } from '#/services/userProfileStore';
import type { WorkoutWatch } from '#/together/recording/shared/workoutWatch';
import { TogetherLiveSession } from './TogetherLiveSession';

let live: TogetherLiveSession | undefined;
/**
 * Never reset, so the handler is registered once, however many sessions follow.
 */
let isLogoutHandled = false;

/** Returns the live session of the current user. The first call creates it, and the log-out ends it. */
export function takeLiveSession(workout: WorkoutWatch): TogetherLiveSession {
  const session = getService(AppSession);
  if (!isLogoutHandled) {
    isLogoutHandled = true;
    session.beforeLogout(async () => {
      live?.leave();
      live = undefined;
    });
  }
  // `workout`, the user and the token are read when a session is created. While one exists, a call
  // returns it and ignores its argument.
  live ??= new TogetherLiveSession(workout, {
    url: getService(AppShellService).liveUrl,
    userId: getService(UserProfileStore).getCurrentUserProfile()?.id ?? '',
    token: session.token,
    box: userKeyValueCache.box,
  });
  return live;
}
