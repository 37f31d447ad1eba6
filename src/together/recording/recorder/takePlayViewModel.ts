import { getService } from '#/services/locator';
import { AppSession } from '#/services/session';
import { UserProfileStore } from '#/services/userProfileStore';
import { ActivityRepository } from '../store/ActivityRepository';
import { uploadWaiting } from '../store/syncLocalActivity';
import { TogetherPlayViewModel } from './TogetherPlayViewModel';

let play: TogetherPlayViewModel | undefined;
let isSessionFollowed = false;

/**
 * Returns the recorder of the current user. It lives until the log-out. An expired session doesn't stop it: it goes on
 * until another user logs in. Not part of the start bundle.
 */
export function takePlayViewModel(): TogetherPlayViewModel {
  if (!isSessionFollowed) {
    isSessionFollowed = true;
    followSession(getService(AppSession));
  }
  play ??= new TogetherPlayViewModel(new ActivityRepository(readUserId()));
  return play;
}

function followSession(session: AppSession): void {
  session.isUserBusy = () => play?.isUserBusy === true;
  session.beforeLogout(async (isExpired) => {
    if (!isExpired) await leave();
  });
  session.loginNotifier.add(() => {
    const repository = new ActivityRepository(readUserId());
    if (play?.repository.userId !== repository.userId) {
      leave().catch((error) => console.debug('the last workout is incomplete:', error));
    }
    void uploadWaiting(repository);
  });
}

async function leave(): Promise<void> {
  const leaving = play;
  play = undefined;
  await leaving?.leave();
}

const readUserId = () => getService(UserProfileStore).getCurrentUserProfile()?.id ?? '';
