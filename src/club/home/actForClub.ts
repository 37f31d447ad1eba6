import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';

/** Opens a page that works on the current club. Makes the given club the current one first. */
export async function actForClub(clubId: string, openPage: () => unknown): Promise<void> {
  const userState = getService(UserStateService);
  if (userState.currentClub.getValue()?.clubId !== clubId) {
    const { state } = await awaitViewStateWithToast(userState.switchCurrentClub(clubId));
    if (state !== 'success') return;
  }
  void openPage();
}
