import { getService } from '#/services/locator';
import { AppSession } from '#/services/session';
import { UserProfileStore } from '#/services/userProfileStore';
import { ActivityRepository } from '../store/ActivityRepository';
import { TogetherPlayViewModel } from './TogetherPlayViewModel';

let play: TogetherPlayViewModel | undefined;
let isLogoutHandled = false;

/** Returns the recorder of the current user. It lives until the log-out. Not part of the start bundle. */
export function takePlayViewModel(): TogetherPlayViewModel {
  if (!isLogoutHandled) {
    isLogoutHandled = true;
    getService(AppSession).beforeLogout(async () => {
      const leaving = play;
      play = undefined;
      await leaving?.leave();
    });
  }
  const userId = getService(UserProfileStore).getCurrentUserProfile()?.id ?? '';
  play ??= new TogetherPlayViewModel(new ActivityRepository(userId));
  return play;
}
