import { routeClient } from '#/data/clients';
import { wrapAsViewState } from '#/data/viewState';
import { openCreateIntelligence } from '#/together/route/routes';
import { usedRoute } from '#/together/route/shared/routeChoice';
import { showTextToast } from '#/widgets/toast/toasts';

/** Lets the person tell what they have found on their way, and shows it on the map. */
export async function reportOnUsedRoute(routeId: string): Promise<void> {
  const isSent = await openCreateIntelligence(routeId);
  // Also without a success: the answer may have been lost.
  const { data } = await wrapAsViewState(routeClient().callListIntelligence({ routeId }));
  if (!data) {
    if (isSent) showTextToast('没有加载出来，请稍后重试');
    return;
  }
  const route = usedRoute.getValue();
  if (route?.id === routeId) usedRoute.setValue({ ...route, intelligence: data.items });
}
