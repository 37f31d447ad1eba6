import { navigation } from '#/navigation/navigator';
import { openRoute } from '#/navigation/openRoute';
import { chosenByApp, requireExtra, requireTexts, requireWebUrl } from '#/navigation/routeArgs';
import type { FullScreenRouteDef, PageRouteDef } from '#/navigation/routeDef';
import type { PostTagConfig_Item } from '#/proto/gen/peltra/config_pb';
import type { DateRange } from './home/filters/dateRange';

/** The first tab of the main page. */
export const homeTab = { page: () => import('./home/HomeTabPage') };

/** Asks for what it shows first, while something else stands in front of it. */
export async function prepareHomeTab(): Promise<void> {
  const home = await import('./home/preparedFeed');
  home.prepareHomeTab();
}

/** From wherever people find nothing to do. */
export const showCampaignsOfCity = () => navigation.goLocation('/');

export interface DateRangeSelectorArgs {
  /** Where the panel begins, counted from the phone's status bar. */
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

/** Answers with an empty range for any time, and with none when the person changes nothing. */
export const openDateRangeSelector = (args: DateRangeSelectorArgs) =>
  openRoute<DateRange>(dateRangeSelectorRoute, {}, args);

export interface TagSelectorArgs {
  /** Where the panel begins, counted from the phone's status bar. */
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
  /** Anybody may have chosen the address: the person is asked first. */
  isFromOutside: boolean;
}

export interface WebPageTitleArgs {
  title: string;
  url: string;
}

/** A text to read, such as an agreement; open to everybody. */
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

/** A web page that talks with the app. */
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

/** True when the web page closed itself. */
export const openInteractionWebPage = (args: WebPageArgs) =>
  openRoute<boolean>(interactionWebPageRoute, args, chosenByApp);
