/*
 * Shows the route's figures, the people who contributed to it and a button that opens its
 * maintenance page. The figures come from the route message and the user's current location, while
 * the contributors come from a list in the page's model that loads separately. The card can
 * therefore appear before the contributors do.
 */
import { SquarePen } from 'lucide-react';
import { distanceKmText } from '#/platform/location/distance';
import type { Route } from '#/proto/gen/route_pb';
import { useCurrentLocation } from '#/widgets/location/useCurrentLocation';
import { Avatar } from '#/widgets/people/Avatar';
import { openMaintainRoute } from '../routes';
import { formatClimb, formatRouteLength, formatRouteTime } from '../shared/routeFigures';
import type { RouteDetailModel } from './RouteDetailModel';
import styles from './routeBody.module.css';

/** The figures of a route, and its contributors. */
export function RouteInfoCard({ route, model }: { route: Route; model: RouteDetailModel }) {
  const { totalMileageMeter, totalTime, totalClimbMeter, poi } = route;
  const person = useCurrentLocation();
  const start = poi?.locationGcj02;
  // The empty default covers the time before the first load and a failed one, so the code below
  // can read length and map without checks.
  const { data: contributors = [], state } = model.contributors.viewState;
  // Reserve space while the contributors load, so that the button below doesn't move.
  const areAwaited = state === 'loading' && route.contributorUserCount > 0;
  // Entries for unknown or zero values are falsy and get no list item: a climb of 0 yields false.
  // The texts can serve as keys because each figure has its own prefix.
  const figures = [
    totalMileageMeter > 0 && `全程${formatRouteLength(totalMileageMeter)}`,
    totalTime && totalTime.seconds > 0n && `用时${formatRouteTime(totalTime.seconds)}`,
    totalClimbMeter > 0 && `爬升${formatClimb(totalClimbMeter, 'info')}`,
    person && start && `距你${distanceKmText(person, start)}km`,
  ];
  return (
    <section className={styles.info}>
      <ul className={styles.figures}>
        {figures.map((figure) => figure && <li key={figure}>{figure}</li>)}
      </ul>
      {(contributors.length > 0 || areAwaited) && (
        <ul className={styles.contributors}>
          {contributors.map(({ id, avatarUrl, nickname }) => (
            <li key={id}>
              <Avatar url={avatarUrl} size={36} />
              <span>{nickname}</span>
            </li>
          ))}
        </ul>
      )}
      <button
        type="button"
        className={styles.maintain}
        onClick={() => openMaintainRoute(model.routeId)}
      >
        <SquarePen size={15} aria-hidden />
        <strong>维护路线</strong>
        <span>{`${route.contributorUserCount}人维护了路线，被${route.interestedUserCount}人使用`}</span>
      </button>
    </section>
  );
}
