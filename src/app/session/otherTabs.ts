import type { AppSession } from '#/services/session';

const channel = new BroadcastChannel('peltra_session');

/** Call after the stored session has changed. */
export function tellOtherTabs(token: string): void {
  channel.postMessage(token);
}

/** The stores hold one session: a tab whose session was replaced or ended in another one starts anew with it. */
export function followOtherTabs(session: AppSession): void {
  channel.onmessage = ({ data: token }: MessageEvent<string>) => {
    if (token !== session.token) window.location.reload();
  };
}
