import { ImService } from '#/services/imService';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';

/** Keeps the badge of the app's icon equal to the number of unread messages. */
export function keepLauncherBadge(signal: AbortSignal): void {
  const counts = [
    getService(UserStateService).clubMessageCount,
    getService(ImService).totalUnreadCount,
  ];
  const show = () => showBadge(counts.reduce((sum, count) => sum + count.getValue(), 0));
  const stops = counts.map((count) => count.subscribe(show));
  signal.addEventListener('abort', () => {
    for (const stop of stops) stop();
    showBadge(0);
  });
  show();
}

function showBadge(count: number): void {
  navigator.setAppBadge?.(count).catch((error) => console.debug('no badge:', error));
}
