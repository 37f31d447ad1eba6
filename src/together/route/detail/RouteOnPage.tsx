/*
 * Lays the panel, the action buttons and the use button over a route's map. The detail model is
 * created here and shares the map model, whose `selected` decides whether the panel or the cards
 * of markers are shown, and whose `chosen` is the route that can be used or shared. A downloaded
 * route gets no action buttons and no download banner. For other routes the action buttons wait
 * until the route's record has loaded.
 */
import { ChevronRight, Images, Share2 } from 'lucide-react';
import { useState } from 'react';
import { usePageVisibility, useRefreshOnReturn } from '#/navigation/pageHooks';
import { keepRouteMaps } from '#/together/location/shared/offlineMaps/keepRouteMaps';
import { showTogetherTab } from '#/together/recording/routes';
import { PillButton } from '#/widgets/controls/PillButton';
import { MapButton } from '#/widgets/map/MapButton';
import { RestingPanel } from '#/widgets/panel/RestingPanel';
import { usePageViewModel, useRefreshAfterChange } from '#/widgets/viewModel/hooks';
import { RouteDownloadBanner, RouteDownloadButton } from '../offline/RouteDownload';
import { openRouteAlbum, openRouteWeather } from '../routes';
import type { RouteMapModel } from '../shared/map/RouteMapModel';
import { type RouteOnMap, usedRoute } from '../shared/routeChoice';
import { MarkerPager } from './MarkerPager';
import { RouteBody } from './RouteBody';
import { RouteDetailModel } from './RouteDetailModel';
import styles from './routeDetailPage.module.css';
import { shareRoute } from './shareRoute';

const collapsedHeight = 331;
const topGap = 94;

interface RouteOnPageProps {
  routeId: string;
  /** True for a downloaded route. Hides everything that needs the network. */
  isDownloaded: boolean;
  map: RouteMapModel;
}

/** The panel and the buttons over the map of a route. */
export function RouteOnPage({ routeId, isDownloaded, map }: RouteOnPageProps) {
  const model = usePageViewModel(() => new RouteDetailModel(routeId, isDownloaded, map));
  // Kept here and not in the panel, because the action buttons depend on it too. It also survives
  // while marker cards replace the panel, so an expanded panel comes back expanded.
  const [isExpanded, setExpanded] = useState(false);
  // Reports are written on sheets, which don't cover the page.
  useRefreshAfterChange('route', model.refresh, usePageVisibility());
  useRefreshOnReturn(model.reports.refreshQuietly);
  // `chosen` enables the use button, and `selected` swaps the panel for the marker cards. The
  // pager is keyed by the kind of marker, so a change of kind starts it afresh, while moving
  // between markers of one kind keeps its state.
  const { chosen, selected } = map;

  /** Starts to use the route and closes all pages above the main page, which shows it. */
  async function take(route: RouteOnMap): Promise<void> {
    // A function and not a value, so that each call sees whether the page has been closed in the
    // meantime.
    const isOpen = () => !model.isDisposed;
    await keepRouteMaps(route.track, isOpen);
    // Keeping the maps can take a while. If the page was closed meanwhile, stop here: otherwise
    // the route would be put to use and the tab would change after the user had left.
    if (!isOpen()) return;
    // Set before the tab opens, so that the main page already finds the route.
    usedRoute.setValue(route);
    await showTogetherTab();
  }

  return (
    <>
      {!isDownloaded && model.record.viewState.data && (
        <RouteActions model={model} map={map} isCovered={isExpanded && !selected} />
      )}
      {selected ? (
        <MarkerPager key={selected.kind} map={map} kind={selected.kind} />
      ) : (
        <RestingPanel
          name="路线介绍"
          collapsedHeight={collapsedHeight}
          topGap={topGap}
          isExpanded={isExpanded}
          onChange={setExpanded}
        >
          <RouteBody model={model} />
        </RestingPanel>
      )}
      <footer className={styles.use}>
        <PillButton size="medium" disabled={!chosen} onClick={() => chosen && take(chosen)}>
          使用
        </PillButton>
      </footer>
      {!isDownloaded && (
        <div className={styles.progress}>
          <RouteDownloadBanner routeId={routeId} />
        </div>
      )}
    </>
  );
}

interface RouteActionsProps {
  model: RouteDetailModel;
  map: RouteMapModel;
  /**
   * True only while the expanded panel is on screen. A selected marker removes the panel, so the
   * buttons work then even if the panel was expanded before.
   */
  isCovered: boolean;
}

function RouteActions({ model, map, isCovered }: RouteActionsProps) {
  const { routeId, temperature, photos } = model;
  // Undefined until the photos are loaded. The album button works before that, but shows no count.
  const album = photos.viewState.data;
  return (
    <>
      <MapButton
        className={styles.share}
        icon={<Share2 size={18} aria-hidden />}
        name="分享"
        onClick={() => shareRoute(map)}
      />
      {/* The expanded panel covers the lower half of these buttons, so hide them. */}
      <div className={styles.aside} inert={isCovered}>
        <div className={styles.download}>
          <RouteDownloadButton routeId={routeId} />
        </div>
        <button
          type="button"
          className={styles.album}
          aria-label={`影集 ${album?.totalCount ?? ''}`}
          onClick={() => openRouteAlbum(routeId, album)}
        >
          <Images size={16} aria-hidden />
          {album?.totalCount}
          <ChevronRight size={12} aria-hidden />
        </button>
        {temperature !== '' && (
          <button
            type="button"
            className={styles.weather}
            aria-label={`天气 ${temperature}`}
            onClick={() => openRouteWeather(routeId)}
          >
            {temperature}
          </button>
        )}
      </div>
    </>
  );
}
