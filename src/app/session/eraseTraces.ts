import { readCachedImLoginInfo } from '#/chat/session/loginInfo';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { deleteUserObjectStore } from '#/data/stores/localDatabase';
import { deleteChatDatabase } from '#/platform/chat/store/ChatDatabase';
import { removeAllKeptCities } from '#/platform/map/keptCities';
import { deleteCampaignDraftFiles } from '#/post/shared/campaignDraftFiles';
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { releaseRoutePictures } from '#/together/route/shared/offlineRoutes';

/** A timeout, since a database that is open in another tab is deleted only when that tab closes it. */
const maxErasingMs = 3000;

/**
 * Prepares the deletion of data that survives a log-out. Call the returned function after the session has ended, when
 * nothing writes there any more, and before the user's box is deleted.
 */
export async function prepareErasure(userId: string): Promise<() => Promise<void>> {
  const { box } = userKeyValueCache;
  // Read this first, since the log-out deletes it.
  const chat = await readCachedImLoginInfo(box);
  return async () => {
    const steps = [
      deleteUserObjectStore(userId),
      releaseRoutePictures(userId),
      // Maps aren't stored for each user, but they show where the user has been.
      removeAllKeptCities(),
      deleteCampaignDraftFiles(box),
    ];
    if (chat)
      steps.push(deleteChatDatabase(getService(AppShellService).chatHost.appId, chat.imUserId));
    const reported = steps.map((step) =>
      step.catch((error) => console.debug('a trace of the account is left:', error)),
    );
    const limit = new Promise((resolve) => setTimeout(resolve, maxErasingMs));
    await Promise.race([Promise.all(reported), limit]);
  };
}
