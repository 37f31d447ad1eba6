/*
 * Shows one finished workout as a track on a map, with a panel of figures below it.
 * ActivityDetailViewModel loads the workout, and WorkoutOnMap then fits the camera to the track
 * and the pets met. A single TrackReplay supplies the share that both the pets on the map and the
 * panel follow, so they move in step.
 */
import { X } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { useClosePage } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import { findStartingPlace } from '#/together/location/shared/startingPlace';
import { TrackEnd } from '#/together/route/shared/map/routeMarkers';
import { AppMapView, MapMarker } from '#/widgets/map/AppMapView';
import { MapButton } from '#/widgets/map/MapButton';
import { useMapViewController } from '#/widgets/map/useMap';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import type { PlayDetailRouteArgs } from '../routes';
import { ActivityDetailPanel } from './ActivityDetailPanel';
import { ActivityDetailViewModel, type FinishedWorkout } from './ActivityDetailViewModel';
import styles from './activityDetailPage.module.css';
import { MetPets } from './MetPets';
import { TrackReplay } from './TrackReplay';

/** Pixels around the track. The top also needs room for the button. */
const margin = 50;
const topMargin = 110;
/** Room for a pet at the upper end of the track. */
const petHeight = 60;

export default function ActivityDetailPage({ args }: PageProps<PlayDetailRouteArgs>) {
  const model = usePageViewModel(() => new ActivityDetailViewModel(args));
  return (
    <main className={styles.page}>
      <ViewModelHost model={model}>{(workout) => <WorkoutOnMap workout={workout} />}</ViewModelHost>
      <MapButton
        className={styles.close}
        icon={<X size={20} aria-hidden />}
        name="关闭"
        onClick={useClosePage()}
      />
    </main>
  );
}

function WorkoutOnMap({ workout }: { workout: FinishedWorkout }) {
  const { way, metPets } = workout;
  // This is only the first target; the observer below moves the camera to the track.
  const controller = useMapViewController({ target: findStartingPlace().position });
  const replay = usePageViewModel(() => new TrackReplay(controller, way));
  const panel = useRef<HTMLDivElement>(null);
  // Observing reports the size once at the start, which makes the first fit. The effect also runs
  // again when pets arrive later, so that their positions fit too.
  useEffect(() => {
    const { current } = panel;
    if (!current) return;
    // Fit the track again when the panel changes its height.
    const observer = new ResizeObserver(() => {
      // The height left above the panel.
      const free = current.offsetTop;
      // With 600 pixels free the top takes 110, or 170 with pets. With 240 free it takes 80. Top
      // and lower margin are each limited to a third, so at least a third remains for the track.
      const top = Math.min(topMargin + (metPets.length > 0 ? petHeight : 0), free / 3);
      // Includes the panel's own height, so that the track ends above it.
      const bottom = current.offsetHeight + Math.min(margin, free / 3);
      controller.showAll([...way.flat(), ...metPets.map(({ position }) => position)], {
        top,
        right: margin,
        bottom,
        left: margin,
      });
    });
    observer.observe(current);
    return () => observer.disconnect();
  }, [controller, way, metPets]);
  // Only the outer ends get a marker, not the pauses between sections. An empty way leaves both
  // undefined, and no marker is drawn.
  const [start, end] = [way[0]?.[0], way.at(-1)?.at(-1)];
  return (
    <>
      <AppMapView controller={controller}>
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
        <MetPets pets={metPets} share={replay.share} />
      </AppMapView>
      <div className={styles.tint} />
      <div ref={panel} className={styles.panel}>
        <ActivityDetailPanel workout={workout} share={replay.share} />
      </div>
    </>
  );
}
