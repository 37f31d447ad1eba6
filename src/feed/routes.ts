import { navigation } from '#/navigation/navigator';
import { openRoute } from '#/navigation/openRoute';
import { chosenByApp, requireExtra, requireTexts, requireWebUrl } from '#/navigation/routeArgs';
import type { FullScreenRouteDef, PageRouteDef } from '#/navigation/routeDef';
import type { PostTagConfig_Item } from '#/proto/gen/peltra/config_pb';
import type { DateRange } from './home/filters/campaignDates';

/** The first tab of the main page. */
export const homeTab = { page: () => import('./home/HomeTabPage') };

/** Loads the first list of the home tab. Call it during the splash. */
export async function prepareHomeTab(): Promise<void> {
  const home = await import('./home/preparedFeed');
  home.prepareHomeTab();
}

/** For empty pages without another way on. */
export const showCampaignsOfCity = () => navigation.goLocation('/');

export interface DateRangeSelectorArgs {
  /** The upper edge of the panel, in points from the top of the screen. */
  top: number;
  range?: DateRange | undefined;
}

export const dateRangeSelectorRoute: FullScreenRouteDef<DateRangeSelectorArgs> = {
  prefix: '',
  name: '/date_rage_selector',
  translucent: true,
  motion: 'sheet',
  page: () => import('./home/filters/DateRangeSelectorPage'),
  readArgs: requireExtra,
};

/** The result is an empty range for "any time", and undefined when the user has cancelled. */
export const openDateRangeSelector = (args: DateRangeSelectorArgs) =>
  openRoute<DateRange>(dateRangeSelectorRoute, {}, args);

export interface TagSelectorArgs {
  /** The upper edge of the panel, in points from the top of the screen. */
  top: number;
  tag?: PostTagConfig_Item | undefined;
}

export interface TagSelection {
  action: 'select' | 'reset' | 'cancel';
  tag?: PostTagConfig_Item;
}

export const tagSelectorRoute: FullScreenRouteDef<TagSelectorArgs> = {
  prefix: '',
  name: '/tag_selector',
  translucent: true,
  motion: 'sheet',
  page: () => import('./home/filters/TagSelectorPage'),
  readArgs: requireExtra,
};

export const openTagSelector = (args: TagSelectorArgs) =>
  openRoute<TagSelection>(tagSelectorRoute, {}, args);

export interface WebPageSource {
  /** The URL comes from a link outside the app, so the user is asked first. */
  isFromOutside: boolean;
}

export interface WebPageTitleArgs {
  title: string;
  url: string;
}

/** A web page to read, such as an agreement. Needs no session. */
export const webPageRoute: PageRouteDef<WebPageTitleArgs & WebPageSource> = {
  prefix: '/unauth/',
  name: 'ov_web_page',
  page: () => import('./web/WebPage'),
  readArgs: ({ query, extra }) => ({
    ...requireTexts(query, 'title'),
    url: requireWebUrl(query, 'url'),
    isFromOutside: extra !== chosenByApp,
  }),
};

export const openWebPage = (args: WebPageTitleArgs) => openRoute(webPageRoute, args, chosenByApp);

export interface WebPageArgs {
  pageUrl: string;
  showProgress: boolean;
}

/** A web page that can call functions of the app. */
export const interactionWebPageRoute: PageRouteDef<WebPageArgs & WebPageSource> = {
  prefix: '/',
  name: 'interaction_webview',
  page: () => import('./web/InteractionWebPage'),
  readArgs: ({ query, extra }) => ({
    pageUrl: requireWebUrl(query, 'pageUrl'),
    showProgress: query.get('showProgress') !== 'false',
    isFromOutside: extra !== chosenByApp,
  }),
};

/** The result is true when the web page has closed itself. */
export const openInteractionWebPage = (args: WebPageArgs) =>
  openRoute<boolean>(interactionWebPageRoute, args, chosenByApp);
