/*
 * Shows a single track on a full map, with a marker at each end and a button to close the page.
 * The view model loads the track, and `ViewModelHost` draws the map once there is one, or a notice
 * if it is empty. The page creates the map controller and gives it to both the map and
 * `WholeTrack`, which uses it to bring the whole line into view.
 */
import { X } from 'lucide-react';
import { useEffect } from 'react';
import { useLeavePage } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import type { GeoPoint } from '#/platform/location/geoPoint';
import type { MapViewController } from '#/platform/map/MapViewController';
import type { LineLook } from '#/platform/map/mapEngine';
import { AppMapView, MapMarker, MapTrack } from '#/widgets/map/AppMapView';
import { MapButton } from '#/widgets/map/MapButton';
import { useMapViewController } from '#/widgets/map/useMap';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import type { RoutePolylineArgs } from '../routes';
import { TrackEnd } from '../shared/map/routeMarkers';
import { RoutePolylineViewModel } from './RoutePolylineViewModel';
import styles from './routePolylinePage.module.css';

const trackLook: LineLook = { color: '--color-blue', width: 8 };
/**
 * Pixels kept free around the track, so that the line and its end markers don't touch the edges of
 * the screen.
 */
const padding = { top: 100, right: 50, bottom: 100, left: 50 };
const approachMs = 2000;

export default function RoutePolylinePage({ args }: PageProps<RoutePolylineArgs>) {
  const model = usePageViewModel(() => new RoutePolylineViewModel(args));
  const controller = useMapViewController();
  // The close button is outside `ViewModelHost`, so the user can leave while there is no track to
  // show. It also keeps `useLeavePage` out of the render callback, as hooks must run at every
  // render.
  return (
    <div className={styles.page}>
      <ViewModelHost model={model} empty={<EmptyStateView title="没有数据" />}>
        {(track) => (
          <AppMapView controller={controller}>
            <WholeTrack controller={controller} track={track} />
          </AppMapView>
        )}
      </ViewModelHost>
      <MapButton
        className={styles.close}
        icon={<X size={20} aria-hidden />}
        name="关闭"
        onClick={useLeavePage()}
      />
    </div>
  );
}

interface WholeTrackProps {
  controller: MapViewController;
  track: readonly GeoPoint[];
}

function WholeTrack({ controller, track }: WholeTrackProps) {
  // Runs after the first render and again when the controller or the array changes. A new array
  // with the same points would move the map again, so `track` should keep its identity between
  // renders.
  useEffect(() => controller.showAll(track, padding, approachMs), [controller, track]);
  // Both are undefined for an empty track, which then gets no markers. With a single point they
  // are the same position, and both markers are drawn there.
  const [start, end] = [track[0], track.at(-1)];
  return (
    <>
      <MapTrack points={track} look={trackLook} />
      {start && (
        <MapMarker position={start} anchor="center">
          <TrackEnd kind="start" />
        </MapMarker>
      )}
      {end && (
        <MapMarker position={end} anchor="center">
          <TrackEnd kind="end" />
        </MapMarker>
      )}
    </>
  );
}
