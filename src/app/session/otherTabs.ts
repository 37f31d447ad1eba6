import type { AppSession } from '#/services/session';

const channel = new BroadcastChannel('peltra_session');

/** Call after the stored session has changed. */
export function tellOtherTabs(token: string): void {
  channel.postMessage(token);
}

/** All tabs share one stored session. If another tab replaces or ends it, this tab reloads. */
export function followOtherTabs(session: AppSession): void {
  channel.onmessage = ({ data: token }: MessageEvent<string>) => {
    if (token !== session.token) window.location.reload();
  };
}
