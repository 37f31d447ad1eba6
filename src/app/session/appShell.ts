import { webPageRoute } from '#/feed/routes';
import { openRoute } from '#/navigation/openRoute';
import type { AppShellService } from '#/services/appShell';

export const appShellService: AppShellService = {
  async openWebPage(title, url) {
    await openRoute(webPageRoute, { title, url });
  },
};
