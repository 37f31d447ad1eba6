/*
 * Lays a panel over a map and decides whether it holds the list of routes or one route. The state
 * routeId is the switch: while it is empty on a chooser page the list is shown, and a tap on a row
 * or on a line of the map fills it. The list and the route work on the same map model. The close
 * button and the back guard share the step that planBack picks, so both lead the same way back.
 */
import { X } from 'lucide-react';
import { useLayoutEffect, useState } from 'react';
import { useBackGuard, useClosePage, usePageLocation } from '#/navigation/pageHooks';
import { buildRouteLocation, type PageProps } from '#/navigation/routeDef';
import type { Padding } from '#/platform/map/mapEngine';
import { findStartingPlace, followStartingPlace } from '#/together/location/shared/startingPlace';
import { AppMapView } from '#/widgets/map/AppMapView';
import { MapButton } from '#/widgets/map/MapButton';
import { useMapViewController } from '#/widgets/map/useMap';
import { RestingPanel } from '#/widgets/panel/RestingPanel';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { type RouteDetailArgs, routeDetailRoute } from '../routes';
import { favoriteRoute } from '../shared/favoriteRoute';
import { RouteFinder } from '../shared/list/RouteFinder';
import { RouteLayer } from '../shared/map/RouteLayer';
import { RouteMapModel } from '../shared/map/RouteMapModel';
import type { RouteCardItem } from '../shared/RouteCardItem';
import { planBack } from './planBack';
import { RouteOnPage } from './RouteOnPage';
import styles from './routeDetailPage.module.css';

/** The parts of the map that the buttons and the panel cover, plus space for the names of the points. */
const padding: Padding = { top: 180, right: 64, bottom: 392, left: 64 };
/** On small phones, the route lies between the buttons. */
const smallPadding: Padding = { top: 60, right: 92, bottom: 350, left: 92 };
const smallHeight = 700;

/** Shows a route on its map with a panel of details, or first the list to choose it from. */
export default function RouteDetailPage({ args }: PageProps<RouteDetailArgs>) {
  const { localRouteId } = args;
  // With a downloaded route the choice is already made, so the list isn't offered even if showList
  // is set.
  const isChooser = args.showList && !localRouteId;
  const controller = useMapViewController({ target: findStartingPlace().position });
  const map = usePageViewModel(() => {
    const model = new RouteMapModel(controller, 'detail');
    // In a window 700 high, the larger padding would leave the route only 700 - 180 - 392 = 128
    // pixels of height. The smaller one leaves 290.
    model.padding = window.innerHeight > smallHeight ? padding : smallPadding;
    return model;
  });
  const [routeId, setRouteId] = useState(args.routeId || localRouteId);
  const isListShown = isChooser && !routeId;
  const [isListExpanded, setListExpanded] = useState(true);
  // Keeps the page's location in step with the choice. A downloaded route is written as
  // localRouteId alone. showList stays set after a choice from the list, so the location still
  // describes a page with a list to go back to.
  usePageLocation(
    buildRouteLocation(routeDetailRoute, {
      routeId: localRouteId ? undefined : routeId || undefined,
      localRouteId: localRouteId || undefined,
      showList: isChooser || undefined,
    }),
  );

  // A layout effect: the position may be found before the page is painted.
  useLayoutEffect(() => {
    // The starting place is followed only while the list is shown. The returned cleanup ends this
    // once a route is chosen, since the camera would otherwise move away from the route.
    if (!isListShown) return;
    return followStartingPlace(({ position }) => {
      controller.moveCamera({ target: position }, 0);
      void map.loadRoutesAround(position);
    });
  }, [controller, map, isListShown]);

  const close = useClosePage();
  const steps = {
    closeCards: () => map.select(undefined),
    showList: () => {
      setRouteId('');
      map.release();
    },
    // Wrapped, so that the click event of the close button isn't passed to close as an argument.
    leave: () => close(),
  };
  const nextStep = planBack({ hasCards: map.selected !== undefined, isChooser, isListShown });
  // The guard is off when the next step is to leave, so that back can close the page.
  useBackGuard(steps[nextStep], nextStep !== 'leave');

  function tapLine({ id }: RouteCardItem) {
    favoriteRoute(id);
    setRouteId(id);
  }

  // The key on RouteOnPage makes React build it anew for another route, so no state of the
  // previous route carries over. The hidden list is inert, which keeps focus and taps away from it
  // while it stays mounted.
  return (
    <main className={styles.page}>
      <AppMapView controller={controller} minZoom={11} maxZoom={19}>
        <RouteLayer model={map} onRouteTap={tapLine} />
      </AppMapView>
      <MapButton
        className={styles.close}
        icon={<X size={20} aria-hidden />}
        name="关闭"
        onClick={steps[nextStep]}
      />
      {isChooser && (
        // Stays mounted, so that the list keeps its state.
        <div className={styles.list} inert={!isListShown}>
          <RestingPanel
            name="路线"
            collapsedHeight={150}
            topGap={139}
            isExpanded={isListExpanded}
            onChange={setListExpanded}
          >
            <RouteFinder
              isExpanded={isListExpanded}
              onCategory={(categoryId) => map.showCategory(categoryId)}
              onRouteTap={({ id }) => setRouteId(id)}
            />
          </RestingPanel>
        </div>
      )}
      {!isListShown && (
        <RouteOnPage key={routeId} routeId={routeId} isDownloaded={localRouteId !== ''} map={map} />
      )}
    </main>
  );
}
