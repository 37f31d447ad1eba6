/*
 * Shows the main tabs and keeps those already visited mounted, so that they keep their state while
 * another is in front. One `MainTabState` is shared by the page and its tabs: it tells which tab
 * is selected and whether the bar is visible. Taps go out as navigation to the location of a tab,
 * and route arguments come back into the model through `takeArgs`. The page also prefetches the
 * tabs, opens a destination and may show a sale.
 */
import { useEffect, useState } from 'react';
import { messageTab } from '#/chat/routes';
import { ErrorCode } from '#/data/errors';
import { homeTab } from '#/feed/routes';
import { navigation } from '#/navigation/navigator';
import { PageBoundary } from '#/navigation/PageBoundary';
import { PageTab } from '#/navigation/PageTab';
import { prefetchPages, usePageComponent } from '#/navigation/pageLoader';
import type { PageProps, PageRouteDef } from '#/navigation/routeDef';
import { profileTab } from '#/profile/routes';
import { type MainTab, type MainTabModel, mainTabs } from '#/services/mainTabs';
import { togetherTab } from '#/together/recording/routes';
import { ErrorStateView } from '#/widgets/stateViews/ErrorStateView';
import { LoadingView } from '#/widgets/stateViews/LoadingView';
import { useValue } from '#/widgets/viewModel/hooks';
import { openDestination } from '../destination';
import { buildMainTabLocation } from '../routes';
import { MainTabBar } from './MainTabBar';
import { MainTabState } from './MainTabState';
import type { MainTabRouteArgs } from './mainTabArgs';
import styles from './mainTabs.module.css';
import { isSaleDay } from './sale/saleDays';

type Tab = Pick<PageRouteDef<MainTabModel>, 'page'>;

const tabs: Record<MainTab, Tab> = {
  peltra: homeTab,
  together: togetherTab,
  messages: messageTab,
  mine: profileTab,
};

export default function MainTabPage({ args }: PageProps<MainTabRouteArgs>) {
  // The initializer runs once per mount. Later arguments reach the same model through the effect
  // below, which also runs after the first render with the arguments that the constructor had.
  const [model] = useState(() => new MainTabState(args));
  const { current } = useValue(model.selection);
  const isBarVisible = useValue(model.tabBarVisible);

  // A tab is mounted when it is first selected, and stays mounted.
  const [shown, setShown] = useState<readonly MainTab[]>([]);
  // Setting state while rendering makes React render again at once, before the children. The check
  // ends this: from `peltra` to `messages`, the list grows to both, and the next pass finds
  // `messages` in it.
  if (!shown.includes(current)) setShown([...shown, current]);

  useEffect(() => model.takeArgs(args), [model, args]);
  useEffect(() => prefetchPages(...Object.values(tabs)), []);
  useEffect(openDestination, []);
  useEffect(showSale, []);

  // The selection isn't set here, so that the location stays the source of the open tab.
  function tapTab(tab: MainTab) {
    navigation.goLocation(buildMainTabLocation(tab));
    model.recordMainTabTap(tab);
  }

  return (
    <div className={styles.page}>
      {/* First in the page: the keyboard focus would never get past an endless list. */}
      <MainTabBar current={current} isVisible={isBarVisible} onTap={tapTab} />
      {mainTabs.map(
        (tab) =>
          shown.includes(tab) && (
            <div key={tab} className={styles.tab} data-page inert={tab !== current}>
              <PageTab isChosen={tab === current}>
                <PageBoundary>
                  <TabContent tab={tabs[tab]} model={model} />
                </PageBoundary>
              </PageTab>
            </div>
          ),
      )}
    </div>
  );
}

/**
 * The day is judged by the clock of the device, and the code of the sale is loaded only if it
 * matches.
 */
function showSale(): void {
  if (!isSaleDay(new Date())) return;
  import('./sale/professionalSale')
    .then((sale) => sale.showProfessionalSale())
    .catch((error) => console.debug('sale not shown', error));
}

function TabContent({ tab, model }: { tab: Tab; model: MainTabModel }) {
  const { component: Content, hasFailed, retry } = usePageComponent(tab);
  // A loaded component comes first; the error view with its retry appears only when there is none.
  if (Content) return <Content args={model} />;
  if (!hasFailed) return <LoadingView />;
  return <ErrorStateView failure={{ code: ErrorCode.network }} onRetry={retry} />;
}
