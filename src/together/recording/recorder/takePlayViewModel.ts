import { getService } from '#/services/locator';
import { AppSession } from '#/services/session';
import { UserProfileStore } from '#/services/userProfileStore';
import { ActivityRepository } from '../store/ActivityRepository';
import { TogetherPlayViewModel } from './TogetherPlayViewModel';

let play: TogetherPlayViewModel | undefined;
let isFarewellKnown = false;

/** The one recorder of whoever is signed in. It lives until they log out, and never loads with the start. */
export function takePlayViewModel(): TogetherPlayViewModel {
  if (!isFarewellKnown) {
    isFarewellKnown = true;
    getService(AppSession).addFarewell(async () => {
      const leaving = play;
      play = undefined;
      await leaving?.leave();
    });
  }
  const userId = getService(UserProfileStore).getCurrentUserProfile()?.id ?? '';
  play ??= new TogetherPlayViewModel(new ActivityRepository(userId));
  return play;
}
