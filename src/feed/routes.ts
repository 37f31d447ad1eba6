import { openRoute } from '#/navigation/openRoute';
import { requireTexts, requireWebUrl } from '#/navigation/routeArgs';
import type { PageRouteDef } from '#/navigation/routeDef';

/** The first tab of the main page. */
export const homeTab = { page: () => import('./HomeTabPage') };

export interface WebPageTitleArgs {
  title: string;
  url: string;
}

/** A text to read, such as an agreement; open to everybody. */
export const webPageRoute: PageRouteDef<WebPageTitleArgs> = {
  prefix: '/unauth/',
  name: 'ov_web_page',
  page: () => import('./web/WebPage'),
  readArgs: ({ query }) => ({
    ...requireTexts(query, 'title'),
    url: requireWebUrl(query, 'url'),
  }),
};

export interface WebPageArgs {
  pageUrl: string;
  showProgress: boolean;
}

/** A web page that talks with the app. */
export const interactionWebPageRoute: PageRouteDef<WebPageArgs> = {
  prefix: '/',
  name: 'interaction_webview',
  page: () => import('./web/InteractionWebPage'),
  readArgs: ({ query }) => ({
    pageUrl: requireWebUrl(query, 'pageUrl'),
    showProgress: query.get('showProgress') !== 'false',
  }),
};

/** True when the web page closed itself. */
export const openInteractionWebPage = (args: WebPageArgs) =>
  openRoute<boolean>(interactionWebPageRoute, args);
