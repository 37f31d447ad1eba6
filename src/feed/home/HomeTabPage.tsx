/*
 * Hosts the two feeds of the home tab below the top tabs, the publish button and the search
 * button. Both scrollers stay mounted, with the hidden one inert, but the weekend list is created
 * only when its tab is first opened. A pull runs `refresh`, which renews the shared caches and
 * then fires the notifier of the tab on show, to which that tab's content has subscribed. Tapping
 * the home tab again scrolls a long way back to the top and then triggers the pull.
 */
import { useEffect, useRef, useState } from 'react';
import { wrapAsViewState } from '#/data/viewState';
import { useRefreshOnReturn } from '#/navigation/pageHooks';
import { rememberPlace } from '#/navigation/place';
import type { PageProps } from '#/navigation/routeDef';
import { brandSkins } from '#/post/shared/brandSkins';
import {
  clubLatestCampaigns,
  clubStatistics,
  participantsSummaries,
} from '#/post/shared/campaignFacts';
import { openSearchPage } from '#/search/routes';
import { CityAndTagsModel } from '#/services/cityAndTags';
import { getService } from '#/services/locator';
import type { MainTabModel } from '#/services/mainTabs';
import { Notifier } from '#/services/notifier';
import { TextTabBar } from '#/widgets/controls/TextTabBar';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { PullToRefresh } from '#/widgets/list/PullToRefresh';
import { scrollSmoothly } from '#/widgets/list/scrollSmoothly';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import searchUrl from './assets/ic_search.svg';
import { curatedPosts } from './curatedPosts';
import { HomeDiscoverView } from './HomeDiscoverView';
import styles from './home.module.css';
import { SuperWeekendList } from './SuperWeekendList';

const topTabs = [{ name: 'Peltra玩' }, { name: '超级周末' }];
/**
 * These two are positions in `topTabs` and also in the pair of notifiers, so all of them must keep
 * the same order.
 */
const discover = 0;
const superWeekend = 1;

/**
 * With the jitter of up to 500 ms, a refresh waits between 500 and 1000 ms before it starts.
 */
const minRefreshMs = 500;
const scrollToTopMs = 500;
/** Throttle, since each card makes its own request. */
const minFactsPauseMs = 60_000;

/** The home tab: campaigns of the city, and of the coming weekends. */
export default function HomeTabPage({ args: { selection } }: PageProps<MainTabModel>) {
  const [topTab, setTopTab] = useState(discover);
  // Never goes back to false, so the weekend list keeps its items and position while the other tab
  // is shown.
  const [hasOpenedWeekends, setHasOpenedWeekends] = useState(false);
  // Created once, since the lists subscribe to these very objects.
  const [refreshes] = useState(() => [new Notifier(), new Notifier()] as const);
  const discoverScroller = useRef<HTMLDivElement>(null);
  const weekendScroller = useRef<HTMLDivElement>(null);
  const pull = useRef<{ trigger(): Promise<void> }>(null);

  // Set while rendering rather than in an effect, so that React renders again with the list before
  // an empty tab can appear. The check of the flag ends the repetition.
  if (topTab === superWeekend && !hasOpenedWeekends) setHasOpenedWeekends(true);

  useEffect(() => {
    async function returnToTop() {
      const { current: scroller } = topTab === discover ? discoverScroller : weekendScroller;
      // Does nothing within the first screen. With a window height of 800, a position of 799 stays
      // where it is, and 800 scrolls up.
      if (!scroller || scroller.scrollTop < window.innerHeight) return;
      await scrollSmoothly(scroller, 0, scrollToTopMs);
      await pull.current?.trigger();
    }
    // Subscribes again when the top tab changes, because `returnToTop` picks the scroller of the
    // tab it was created for.
    return selection.subscribe(() => {
      if (selection.getValue().retapped === 'peltra') void returnToTop();
    });
  }, [selection, topTab]);

  // The effect does nothing on mount. It returns `forgetCampaignFacts` as its cleanup, so the
  // caches are cleared when the page unmounts.
  useEffect(() => forgetCampaignFacts, []);
  // Refresh only the participants, so that the lists keep their items and positions. `useFreshList` replaces old lists.
  useRefreshOnReturn(() => participantsSummaries.refresh(), minFactsPauseMs);

  /** The lists refresh in the background and keep their items until the new ones are loaded. */
  async function refresh() {
    // Jitter: a push message may wake many phones at the same time.
    await new Promise((resolve) => setTimeout(resolve, minRefreshMs + Math.random() * 500));
    // The caches come before the notifier, because a campaign list that reloads reads
    // `curatedPosts`.
    participantsSummaries.refresh();
    clubStatistics.refresh();
    curatedPosts.refresh();
    // Only the tab on show reloads. Nothing waits for its lists, so the pull may end before they
    // have loaded.
    refreshes[topTab]?.fire();
  }

  return (
    <div className={styles.home}>
      <PullToRefresh ref={pull} onRefresh={refresh}>
        <div className={styles.page}>
          <div className={styles.top}>
            <TextTabBar size="large" items={topTabs} selectedIndex={topTab} onSelect={setTopTab} />
            <PublishCampaignButton />
          </div>
          <SearchEntry />
          <main className={styles.feeds}>
            <div ref={discoverScroller} className={styles.feed} inert={topTab !== discover}>
              <HomeDiscoverView scroller={discoverScroller} refreshes={refreshes[discover]} />
            </div>
            <div ref={weekendScroller} className={styles.feed} inert={topTab !== superWeekend}>
              {hasOpenedWeekends && (
                <SuperWeekendList
                  scroller={weekendScroller}
                  isShown={topTab === superWeekend}
                  refreshes={refreshes[superWeekend]}
                  onLeave={() => setTopTab(discover)}
                />
              )}
            </div>
          </main>
        </div>
      </PullToRefresh>
    </div>
  );
}

/** Call at log-out: the cached participants depend on the user's friends. */
function forgetCampaignFacts(): void {
  const facts = [participantsSummaries, clubStatistics, clubLatestCampaigns, brandSkins];
  for (const cache of facts) cache.clear();
}

async function publish(): Promise<void> {
  // Must come before the first await, so that it stands for the page where the button was tapped,
  // even if the user moves on while the module loads.
  const isHere = rememberPlace();
  const { runPublishEntryCheck } = await import('./publishEntry');
  await runPublishEntryCheck(isHere);
}

function PublishCampaignButton() {
  // The promise of `publish` covers the import as well as the check, so a module that fails to
  // load is handled like a check that fails.
  const [run, isBusy] = useBusyAction(() => awaitViewStateWithToast(wrapAsViewState(publish())));
  return (
    <button type="button" className={styles.publish} aria-busy={isBusy} onClick={run}>
      发活动
    </button>
  );
}

function SearchEntry() {
  function search() {
    // Read at the time of the tap, as nothing here displays the city. Search also opens before a
    // city is known.
    const city = getService(CityAndTagsModel).currentCity.getValue().data;
    void openSearchPage({ cityCode: city?.division?.code ?? '' });
  }
  return (
    <button type="button" className={styles.search} onClick={search}>
      <img src={searchUrl} width={20} height={20} alt="" />
      搜索俱乐部、活动…
    </button>
  );
}
