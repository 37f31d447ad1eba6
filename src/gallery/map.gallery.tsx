/*
 * A map page with a growing track, markers, and a walking route to the tapped point. One
 * controller ties it together: the effects add lines to it, the buttons move its camera, and
 * AppMapView draws it. Track and markers come from the same spiral, and the length in state
 * decides how much of the track is drawn.
 */
import { LocateFixed, MapPin } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { navigation } from '#/navigation/navigator';
import { GeoPoint } from '#/platform/location/geoPoint';
import { findWalkingWay } from '#/platform/map/findWalkingWay';
import type { MapLine } from '#/platform/map/MapLine';
import { keepRouteMaps } from '#/together/location/shared/offlineMaps/keepRouteMaps';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { PillButton } from '#/widgets/controls/PillButton';
import { AppMapView, MapMarker } from '#/widgets/map/AppMapView';
import { MapButton } from '#/widgets/map/MapButton';
import { MapScale } from '#/widgets/map/MapScale';
import { useMapViewController } from '#/widgets/map/useMap';
import styles from './gallery.module.css';

export const widgets = ['AppMapView', 'MapMarker', 'MapButton', 'MapScale'];

/**
 * The middle of the spiral, the first camera target and the start of each walking route.
 */
const centre = new GeoPoint(30.2625, 120.1655);

/** Points of a spiral. */
function walk(from: number, count: number) {
  // A point depends only on its step, so parts join without a gap: walk(0, 400) followed by
  // walk(400, 200) equals walk(0, 600). A full turn takes about 251 steps, 40 times 2π.
  return Array.from({ length: count }, (_, index) => {
    const step = from + index;
    // The radius grows slowly, from 0.002 degrees at step 0 to 0.0028 at step 400. A degree of
    // longitude is shorter than one of latitude here, and the factor 1.15 below makes up for most
    // of that, so the turns look nearly round.
    const distance = 0.002 + step * 0.000002;
    return new GeoPoint(
      centre.latitude + distance * Math.sin(step / 40),
      centre.longitude + distance * Math.cos(step / 40) * 1.15,
    );
  });
}

/** A growing track and markers. Their numbers are in the address: `?markers=200&track=20000&zoom=12`. */
export default function MapPage() {
  const query = new URLSearchParams(window.location.search);
  // Keeps each 40th point: for 3 markers, 120 points are made and those at 0, 40 and 80 stay.
  const markers = walk(0, Number(query.get('markers') ?? 3) * 40).filter((_, at) => at % 40 === 0);
  const zoom = Number(query.get('zoom') ?? 15);
  const controller = useMapViewController({ target: centre, zoom });
  const line = useRef<MapLine>(undefined);
  // The address sets only the first length; afterwards the state counts, and the button adds 200.
  const [length, setLength] = useState(Number(query.get('track') ?? 400));

  // Effects run in the order they are written, so this one must stay above the one that appends,
  // which would otherwise find no line on mount.
  useEffect(() => {
    line.current = controller.addLine({ color: '--color-track', width: 4 });
    return () => line.current?.remove();
  }, [controller]);
  // A tap shows the walking route to that point.
  useEffect(() => {
    // Remembers the last route between taps. It is removed only once the new one is found, so the
    // old route stays visible during the search. What `listen` returns becomes the effect's
    // cleanup.
    let way: MapLine | undefined;
    return controller.taps.listen(async (point) => {
      const { points } = await findWalkingWay(centre, point);
      way?.remove();
      way = controller.addLine({ color: '--color-action', width: 4 }, points);
    });
  }, [controller]);
  // Appends only what is missing: with 400 points drawn and a length of 600, it adds walk(400,
  // 200). The line's own length tells how much is drawn, so a new, empty line gets the whole
  // track.
  useEffect(() => {
    const drawn = line.current?.length ?? 0;
    line.current?.append(walk(drawn, length - drawn));
  }, [length]);

  // A click on the first button adds about four fifths of a turn. The last of the buttons above
  // the map pushes this page once more, to have two maps in the stack.
  return (
    <main className={styles.behind}>
      <PageAppBar title="map" />
      <PillButton size="small" onClick={() => setLength(length + 200)}>
        走一段
      </PillButton>
      <PillButton
        size="small"
        onClick={() =>
          controller.showAll(walk(0, length), { top: 40, bottom: 40, left: 40, right: 40 })
        }
      >
        看全程
      </PillButton>
      <PillButton size="small" onClick={() => keepRouteMaps([centre])}>
        存下这座城市
      </PillButton>
      <PillButton size="small" onClick={() => navigation.pushLocation('/gallery?group=map')}>
        还有一张地图
      </PillButton>
      <div className={styles.map}>
        <AppMapView controller={controller}>
          <MapScale />
          {markers.map((point) => (
            <MapMarker key={`${point.latitude} ${point.longitude}`} position={point}>
              <MapPin aria-label="集合点" />
            </MapMarker>
          ))}
          <MapButton
            icon={<LocateFixed size={20} aria-hidden />}
            name="回到中间"
            onClick={() => controller.moveCamera({ target: centre })}
          />
        </AppMapView>
      </div>
    </main>
  );
}
