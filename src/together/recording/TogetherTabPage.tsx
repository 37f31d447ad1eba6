/*
 * Lays a panel for finding routes over a map with the routes around and the person's position. The
 * shared value usedRoute steers much of the page: it sets the panel's resting height, shows the
 * banner, and is passed to TogetherMapModel for drawing. Whether the tab is shown decides when the
 * model locates the person and draws. Taps on the map and in the list both end in openCard.
 */
import { LocateFixed, X } from 'lucide-react';
import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useBackGuard, usePageInSight } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import type { MainTabModel } from '#/services/mainTabs';
import { openRouteDetail } from '#/together/route/routes';
import { favoriteRoute } from '#/together/route/shared/favoriteRoute';
import { RouteFinder } from '#/together/route/shared/list/RouteFinder';
import { RouteLayer } from '#/together/route/shared/map/RouteLayer';
import type { RouteCardItem } from '#/together/route/shared/RouteCardItem';
import { usedRoute } from '#/together/route/shared/routeChoice';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { AppMapView } from '#/widgets/map/AppMapView';
import { MapButton } from '#/widgets/map/MapButton';
import { RestingPanel } from '#/widgets/panel/RestingPanel';
import { usePageViewModel, useValue } from '#/widgets/viewModel/hooks';
import { OwnPosition } from './OwnPosition';
import { TogetherMapModel } from './TogetherMapModel';
import styles from './togetherTab.module.css';

/** Leaves the map to whoever walks a route. */
const lowPanelHeight = 150;
const topGap = 6;

/** A map with the routes around, and the way to find others. */
export default function TogetherTabPage({ args }: PageProps<MainTabModel>) {
  const model = usePageViewModel(() => new TogetherMapModel());
  const { map, routes } = model;
  const isInSight = usePageInSight();
  // Both conditions matter: the tab must be the selected one, and the page that holds it must be
  // in sight.
  const isShown = useValue(args.selection).current === 'together' && isInSight;
  const route = useValue(usedRoute);
  const [isExpanded, setExpanded] = useState(false);
  const stage = useRef<HTMLDivElement>(null);
  const height = useHeight(stage);
  // Without a route the panel rests at half the stage, so 701 pixels give 351. With one it keeps
  // 150, whatever the stage measures.
  const panelHeight = route ? lowPanelHeight : Math.round(height / 2);

  // Going back first collapses the expanded panel. The guard is off while the panel is collapsed
  // or the tab hidden.
  useBackGuard(() => setExpanded(false), isExpanded && isShown);
  // Locating starts when the tab is shown, and the cleanup stops it when the tab is hidden or the
  // page goes away.
  useEffect(() => {
    if (!isShown) return;
    model.setShown(true);
    return () => model.setShown(false);
  }, [model, isShown]);
  // A route chosen while the tab is hidden is drawn once it is shown again. Running this
  // repeatedly is harmless, because drawUsedRoute returns early for the route it has already
  // drawn.
  useEffect(() => {
    if (isShown) model.drawUsedRoute(route);
  }, [model, isShown, route]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: whoever has chosen one wants to see it
  useEffect(() => setExpanded(false), [route]);

  // Unlike a tap in the list, one on the map also passes the route to favoriteRoute before the
  // detail page opens.
  function openFromMap(item: RouteCardItem) {
    favoriteRoute(item.id);
    openCard(item);
  }

  return (
    <main ref={stage} className={styles.stage} style={{ '--panel': `${panelHeight}px` }}>
      <div className={styles.map}>
        <AppMapView controller={map}>
          <RouteLayer model={routes} onRouteTap={openFromMap} />
          <OwnPosition />
          {route && (
            <div className={styles.used}>
              <span>正在使用</span>
              <strong>{route.title}</strong>
              <IconLabelButton
                className={styles.giveUp}
                icon={<X size={16} aria-hidden />}
                name="不再使用这条路线"
                onClick={() => usedRoute.setValue(undefined)}
              />
            </div>
          )}
          <MapButton
            className={styles.locate}
            icon={<LocateFixed size={20} aria-hidden />}
            name="回到我的位置"
            onClick={model.showOwnPosition}
          />
        </AppMapView>
      </div>
      <RestingPanel
        name="路线"
        collapsedHeight={panelHeight}
        topGap={topGap}
        isExpanded={isExpanded}
        onChange={setExpanded}
      >
        <RouteFinder
          isExpanded={isExpanded}
          onCategory={(categoryId) => routes.showCategory(categoryId)}
          onRouteTap={openCard}
        />
      </RestingPanel>
    </main>
  );
}

const openCard = ({ id }: RouteCardItem) => openRouteDetail({ routeId: id });

/**
 * Returns 0 until the element has been measured, then its inner height, which follows each change
 * of size.
 */
function useHeight(element: RefObject<HTMLElement | null>): number {
  const [height, setHeight] = useState(0);
  useLayoutEffect(() => {
    const { current } = element;
    if (!current) return;
    const observer = new ResizeObserver(() => setHeight(current.clientHeight));
    observer.observe(current);
    // Measuring at once in a layout effect lets React render again before the browser paints, so
    // the panel doesn't first appear with height 0.
    setHeight(current.clientHeight);
    return () => observer.disconnect();
  }, [element]);
  return height;
}
