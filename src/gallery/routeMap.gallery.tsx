/*
 * Shows route lines and report markers on a live map. Two models share one map controller: one
 * holds the sandbox's list of routes, the other a generated round route that appears only when the
 * address asks for markers. The page waits for the login before mounting the map, so the models
 * are created afterwards.
 */
import { create } from '@bufbuild/protobuf';
import { useEffect } from 'react';
import { GeoPoint, toLatLngMessage } from '#/platform/location/geoPoint';
import { ListIntelligenceResponse_ItemSchema as ReportSchema } from '#/proto/gen/route_pb';
import { RouteLayer } from '#/together/route/shared/map/RouteLayer';
import { RouteMapModel } from '#/together/route/shared/map/RouteMapModel';
import type { RouteOnMap } from '#/together/route/shared/routeChoice';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { PillButton } from '#/widgets/controls/PillButton';
import { AppMapView } from '#/widgets/map/AppMapView';
import { useMapViewController } from '#/widgets/map/useMap';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import styles from './gallery.module.css';
import { pictures } from './samples';
import { useSandboxLogin } from './sandboxSession';

export const widgets = ['RouteLayer'];

/** A pavilion on the first route of the sandbox. */
const centre = new GeoPoint(30.2155, 120.1165);

/** A round route with reports. Their number is in the address: `?markers=100`. */
function buildRoute(reportCount: number): RouteOnMap {
  // Takes a part of the full turn, from 0 to 1. The sine term gives the ring five bulges: at part
  // 0 the reach is 0.02 degrees, and at 0.05 it peaks at 0.023.
  const placeAt = (part: number) => {
    const angle = part * 2 * Math.PI;
    const reach = 0.02 + 0.003 * Math.sin(angle * 5);
    return new GeoPoint(
      centre.latitude + reach * Math.sin(angle),
      centre.longitude + reach * Math.cos(angle),
    );
  };
  // Dividing by 2000 stops the track one step short of a full turn, so the first point isn't
  // repeated at the end. Reports are spaced evenly along the same curve, for example at 0, 0.25,
  // 0.5 and 0.75 when there are four.
  return {
    id: 'round',
    title: '绕着山走一圈',
    lengthMetres: 12345,
    track: Array.from({ length: 2000 }, (_, step) => placeAt(step / 2000)),
    points: [],
    intelligence: Array.from({ length: reportCount }, (_, index) =>
      create(ReportSchema, {
        intelligence: {
          id: `${index}`,
          media: [{ url: pictures.wide }],
          locationGcj02: toLatLngMessage(placeAt(index / reportCount)),
        },
      }),
    ),
  };
}

/** The routes of the sandbox. A tap on a line selects its route. */
export default function RouteMapPage() {
  const isLoggedIn = useSandboxLogin();
  return (
    <main className={styles.behind}>
      <PageAppBar title="routeMap" />
      {isLoggedIn && <RouteMap />}
    </main>
  );
}

function RouteMap() {
  const map = useMapViewController({ target: centre, zoom: 13 });
  const routes = usePageViewModel(() => new RouteMapModel(map, 'list'));
  const used = usePageViewModel(() => new RouteMapModel(map, 'detail'));
  // The padding is set before show is called, so it's already in place when the round route is put
  // on the map. Both models hold the same padding object, and changing one of its fields would
  // affect both.
  useEffect(() => {
    routes.padding = { top: 100, right: 60, bottom: 50, left: 60 };
    used.padding = routes.padding;
    // A missing parameter becomes 0 and text becomes NaN. Both are falsy, so no round route is
    // built.
    const markers = Number(new URLSearchParams(location.search).get('markers'));
    if (markers) used.show(buildRoute(markers));
  }, [routes, used]);
  // Only the list layer handles taps; it passes the id to choose, and the button calls release on
  // the same model.
  return (
    <>
      <PillButton size="small" onClick={() => routes.release()}>
        附近的路线
      </PillButton>
      <div className={styles.map}>
        <AppMapView controller={map}>
          <RouteLayer model={routes} onRouteTap={({ id }) => routes.choose(id)} />
          <RouteLayer model={used} />
        </AppMapView>
      </div>
    </>
  );
}
