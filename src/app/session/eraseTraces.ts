import { readCachedImLoginInfo } from '#/chat/session/loginInfo';
import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { deleteUserObjectStore } from '#/data/stores/localDatabase';
import { deleteChatDatabase } from '#/platform/chat/store/ChatDatabase';
import { removeAllKeptCities } from '#/platform/map/keptCities';
import { deleteCampaignDraftFiles } from '#/post/shared/campaignDraftFiles';
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { releaseRoutePictures } from '#/together/route/shared/offlineRoutes';

/** A database that another tab still holds is deleted as soon as that tab lets go of it. */
const maxErasingMs = 3000;

/**
 * Prepares the deletion of what log-outs leave on the phone for the person's return. It must run after the
 * session has ended, when nothing writes there any more, and before their box is deleted.
 */
export async function prepareErasure(userId: string): Promise<() => Promise<void>> {
  const { box } = userKeyValueCache;
  // The end of the session forgets it.
  const chat = await readCachedImLoginInfo(box);
  return async () => {
    const steps = [
      deleteUserObjectStore(userId),
      releaseRoutePictures(userId),
      // Nobody knows for whom a city was loaded, and it tells where they have been.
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
