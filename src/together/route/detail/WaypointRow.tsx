/*
 * Shows one numbered point of a route with its description and photos, a button that opens a sheet
 * of map apps, and the walking distance to the point after it. That distance isn't part of the
 * point: the row looks up its successor in the model's loaded list. The photos join the separate
 * cover image with the point's other media.
 */
import { create } from '@bufbuild/protobuf';
import { Navigation } from 'lucide-react';
import { distanceKm } from '#/platform/location/distance';
import type { Coordinates } from '#/platform/location/geoPoint';
import { type ObjectInfo, ObjectInfoSchema } from '#/proto/gen/peltra/common_pb';
import type { Point } from '#/proto/gen/route_pb';
import { openMapAppSheet } from '#/together/location/shared/mapAppSheet';
import type { RowProps } from '#/widgets/list/ItemList';
import { ExpandableText } from '#/widgets/text/ExpandableText';
import { PhotoRow } from '../shared/PhotoRow';
import type { RouteDetailModel } from './RouteDetailModel';
import styles from './waypoints.module.css';

const shownPhotos = 4;

/** A point of the route, with the distance to the next one. */
export function WaypointRow({ item, index, model }: RowProps<Point, RouteDetailModel>) {
  const { name, description, locationGcj02: place } = item;
  // Undefined for the last loaded point, or if the next one has no location. The distance is then
  // 0 and its line is left out.
  const next = model.points.viewState.data?.[index + 1]?.locationGcj02;
  // In kilometres: 0.456 is shown as "约0.46公里".
  const km = place && next ? distanceKm(place, next) : 0;
  return (
    <div className={styles.waypoint}>
      <span className={styles.number}>{index + 1}</span>
      <div className={styles.place}>
        <header className={styles.heading}>
          <h3>{name}</h3>
          {place && (
            <button
              type="button"
              className={styles.go}
              onClick={() => openMapAppSheet({ name, address: description, ...readPlace(place) })}
            >
              <Navigation size={16} aria-hidden />
              去这里
            </button>
          )}
        </header>
        <ExpandableText className={styles.description} text={description} />
        <PhotoRow photos={listPhotos(item)} columns={shownPhotos} />
      </div>
      {km > 0 && <p className={styles.way}>{`🚶 约${km.toFixed(2)}公里`}</p>}
    </div>
  );
}

/**
 * Copies just the two coordinates, so that spreading the result adds no other fields of the
 * message to the sheet's arguments.
 */
const readPlace = ({ latitude, longitude }: Coordinates) => ({ latitude, longitude });

/** The cover is the first photo. */
export function listPhotos({ coverImageUrl, media }: Point): ObjectInfo[] {
  // A cover and three media give four photos. Without a cover this is the point's own media array
  // and not a copy, so callers must not change it.
  return coverImageUrl ? [create(ObjectInfoSchema, { url: coverImageUrl }), ...media] : media;
}
