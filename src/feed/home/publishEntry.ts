import { openPublishClubChooser } from '#/club/routes';
import { peltraClient } from '#/data/clients';
import { setCurrentClubHeader } from '#/data/requestContext';
import { describeRpcError } from '#/data/viewState';
import { openCreatePost } from '#/post/routes';
import { tellChange } from '#/services/changes';
import { CityAndTagsModel } from '#/services/cityAndTags';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { hideLoadingToast, showLoadingToast, showTextToast } from '#/widgets/toast/toasts';

/** The backend needs this time until the new club's campaign is in its lists. */
const clubReloadDelayMs = 3000;

/**
 * Handles the button "发活动": opens the editor, or founds a club first if the user has none. Opens nothing if the user goes
 * elsewhere meanwhile.
 */
export async function runPublishEntryCheck(isHere: () => boolean): Promise<void> {
  const userState = getService(UserStateService);
  // Not the cached clubs: with a new second one, the campaign would be published for the first, without a question.
  const loadingClubs = userState.refreshStaffClubs({ refresh: true });
  const { data: check } = await awaitViewStateWithToast(userState.checkCreatePost());
  if (!check || !isHere()) return;
  if (check.couldCreate) {
    const { data: clubs = [] } = await loadingClubs;
    if (!isHere()) return;
    if (clubs.length > 1 && !(await openPublishClubChooser())) return;
    void openCreatePost({});
  } else if (check.couldCreateClub) {
    await startPresetClubPublish(userState, isHere);
  } else {
    showTextToast('不能发布活动，请联系客服');
  }
}

async function startPresetClubPublish(
  userState: UserStateService,
  isHere: () => boolean,
): Promise<void> {
  const regionCode = getService(CityAndTagsModel).locatedCity.getValue()?.division?.code;
  showLoadingToast({ message: '请稍候…' });
  try {
    const request = { regionCode };
    const { clubId, clubStatus } = await peltraClient().callPresetClub(request);
    hideLoadingToast();
    if (!isHere()) return;
    setCurrentClubHeader(userState, clubId, { force: true });
    tellChange('club', clubId);
    void openCreatePost({ clubStatus }).then(() =>
      setTimeout(() => userState.loadManagedClubAndSetHeader({ refresh: true }), clubReloadDelayMs),
    );
  } catch (error) {
    showTextToast(describeRpcError(error));
  }
}
