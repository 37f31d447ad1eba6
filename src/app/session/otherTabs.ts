import type { AppSession } from '#/services/session';

interface SessionChange {
  token: string;
  isExpired: boolean;
}

const channel = new BroadcastChannel('peltra_session');

/** Call after the stored session has changed. */
export function tellOtherTabs(token: string, isExpired = false): void {
  channel.postMessage({ token, isExpired } satisfies SessionChange);
}

/** All tabs share one stored session. If another tab replaces or ends it, this tab reloads. */
export function followOtherTabs(session: AppSession): void {
  channel.onmessage = ({ data: { token, isExpired } }: MessageEvent<SessionChange>) => {
    // A reload would stop the recording of a workout.
    const mayWait = isExpired && session.isUserBusy();
    if (token !== session.token && !mayWait) window.location.reload();
  };
}
