import { create } from '@bufbuild/protobuf';
import { useEffect, useState } from 'react';
import { GeoPoint, toLatLngMessage } from '#/platform/location/geoPoint';
import {
  PointSchema,
  ListIntelligenceResponse_ItemSchema as ReportSchema,
} from '#/proto/gen/route_pb';
import { ListNearbyUserResponse_UserItemSchema as PersonSchema } from '#/proto/gen/together_pb';
import { RouteLayer } from '#/together/route/shared/map/RouteLayer';
import { RouteMapModel } from '#/together/route/shared/map/RouteMapModel';
import type { RouteOnMap } from '#/together/route/shared/routeChoice';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { AppMapView } from '#/widgets/map/AppMapView';
import { useMapViewController } from '#/widgets/map/useMap';
import { showTextToast } from '#/widgets/toast/toasts';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import styles from './gallery.module.css';
import { pictures } from './samples';
import { useSandboxLogin } from './sandboxSession';

export const widgets = ['RouteLayer'];

const centre = new GeoPoint(30.2625, 120.1655);
const photo = { url: pictures.wide, width: 1200, height: 800 };

/** `?markers=100` for as many reports as one likes. */
const reportCount = Number(new URLSearchParams(location.search).get('markers') ?? 4);

function buildTrack(): GeoPoint[] {
  return Array.from({ length: 600 }, (_, step) => {
    const angle = step / 110;
    const reach = 0.008 + 0.0015 * Math.sin(angle * 5);
    return new GeoPoint(
      centre.latitude + reach * Math.sin(angle),
      centre.longitude + reach * Math.cos(angle) * 1.15,
    );
  });
}

function buildRoute(): RouteOnMap {
  const track = buildTrack();
  const placeAt = (part: number) =>
    toLatLngMessage(track[Math.floor(part * track.length)] ?? centre);
  return {
    id: 'gallery',
    title: '环湖一圈看日落',
    lengthMetres: 12345,
    track,
    points: ['断桥', '平湖秋月', '苏堤春晓的牌坊'].map((name, index) =>
      create(PointSchema, { id: `${index}`, name, locationGcj02: placeAt((index + 0.5) / 3) }),
    ),
    intelligence: Array.from({ length: reportCount }, (_, index) =>
      create(ReportSchema, {
        intelligence: {
          id: `${index}`,
          content: '这里可以接水',
          media: [photo],
          locationGcj02: placeAt((index + 0.2) / reportCount),
        },
      }),
    ),
  };
}

/** The sandbox's routes around the map, and one that is chosen with all that people have found there. */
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
  const around = usePageViewModel(() => new RouteMapModel(map, 'list'));
  const chosen = usePageViewModel(() => new RouteMapModel(map, 'detail'));
  const [route] = useState(buildRoute);
  useEffect(() => {
    chosen.padding = { top: 80, right: 60, bottom: 60, left: 60 };
    chosen.show(route);
    chosen.peopleNearby = [
      create(PersonSchema, {
        pointGcj02: toLatLngMessage(centre),
        user: { id: '1', nickname: '山野小林', avatarUrl: pictures.face },
      }),
    ];
  }, [chosen, route]);
  return (
    <div className={styles.map}>
      <AppMapView controller={map}>
        <RouteLayer model={around} onRouteTap={({ title }) => showTextToast(title)} />
        <RouteLayer model={chosen} />
      </AppMapView>
    </div>
  );
}
