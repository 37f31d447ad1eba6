/*
 * Keeps a row of cards and the selected marker on the map in step, in both directions. A selection
 * in the map model makes the layout effect scroll to the card, and a swipe makes followScroll
 * select the marker of the card in view. The destination ref tells the two apart: while it is set,
 * the scroll comes from a selection and must not change the model.
 */
import { MapPin, X } from 'lucide-react';
import { type ReactNode, useEffect, useLayoutEffect, useRef } from 'react';
import { distanceKm } from '#/platform/location/distance';
import type { Coordinates } from '#/platform/location/geoPoint';
import { type ListIntelligenceResponse_Item, type Point, PointType } from '#/proto/gen/route_pb';
import { useCurrentLocation } from '#/widgets/location/useCurrentLocation';
import { Avatar } from '#/widgets/people/Avatar';
import { useViewModel } from '#/widgets/viewModel/hooks';
import type { RouteMapModel, RouteMarker } from '../shared/map/RouteMapModel';
import { PhotoRow } from '../shared/PhotoRow';
import styles from './markerPager.module.css';
import { ReportFoot } from './ReportFoot';
import { formatDistanceToPlace } from './reportTexts';
import { listPhotos } from './WaypointRow';

/**
 * Reports and points are both reduced to this, so the pager can treat them alike.
 */
interface MarkerCard {
  id: string;
  place: Coordinates | undefined;
  content: ReactNode;
}

interface MarkerPagerProps {
  map: RouteMapModel;
  kind: RouteMarker['kind'];
}

/** The cards of a route's markers, side by side. A swipe selects the next marker on the map. */
export function MarkerPager({ map, kind }: MarkerPagerProps) {
  const { chosen, selected } = useViewModel(map);
  const pager = useRef<HTMLDivElement>(null);
  /** The index of the card to scroll to after a tap on its marker. Cards on the way aren't selected. */
  const destination = useRef<number>(null);
  const isOpen = useRef(false);
  const cards = kind === 'report' ? listReportCards(map) : listPointCards(chosen?.points ?? []);
  // It is -1 if no card belongs to the selection, and then the pager stays where it is.
  const index = cards.findIndex(({ id }) => id === selected?.id);

  // Runs before the paint, so the pager opens at the selected card without showing the first one.
  // After a swipe the selected card is already in view, so the comparison ends the effect and
  // nothing scrolls against the finger. With cards 360 wide, index 2 scrolls to 720.
  useLayoutEffect(() => {
    if (index < 0 || !pager.current || readShownIndex(pager.current) === index) return;
    destination.current = index;
    pager.current.scrollTo({
      left: index * measureCard(pager.current),
      behavior: isOpen.current ? 'smooth' : 'instant',
    });
  }, [index]);

  // Runs after the layout effect above, which therefore still finds false on the first render and
  // jumps to its card. Later selections glide.
  useEffect(() => {
    isOpen.current = true;
  }, []);

  function followScroll() {
    if (!pager.current) return;
    const shown = readShownIndex(pager.current);
    // After a tap that leads from card 0 to card 3, the scroll passes 1 and 2 while the
    // destination is 3, so neither is selected. At 3 the destination is cleared, and nothing is
    // left to select because shown equals index.
    if (destination.current === shown) destination.current = null;
    const card = cards[shown];
    if (destination.current !== null || shown === index || !card) return;
    map.select({ kind, id: card.id });
    // A swipe can select a place outside the visible part of the map, which then has to show more.
    if (card.place && !isInSight(map, card.place)) map.showWhole();
  }

  return (
    <div
      ref={pager}
      className={styles.pager}
      data-kind={kind}
      onScroll={followScroll}
      onPointerDown={() => {
        // A touch takes over from a running scroll. If the destination stayed set, a scroll that
        // was stopped halfway would keep later swipes from selecting cards.
        destination.current = null;
      }}
    >
      {cards.map(({ id, content }) => (
        <article key={id} className={styles.card} inert={id !== selected?.id}>
          {content}
          <button
            type="button"
            className={styles.close}
            aria-label="关闭"
            onClick={() => map.select(undefined)}
          >
            <X size={16} aria-hidden />
          </button>
        </article>
      ))}
    </div>
  );
}

/** All cards have the same width and no gap between them. */
const measureCard = (pager: HTMLElement) =>
  (pager.firstElementChild as HTMLElement | null)?.offsetWidth || 1;

/**
 * A card counts as shown once more than half of it is in view: with a width of 360, a scroll of
 * 170 gives 0 and 200 gives 1. The fallback width of 1 avoids a division by zero when there are no
 * cards.
 */
const readShownIndex = (pager: HTMLElement) => Math.round(pager.scrollLeft / measureCard(pager));

/** True if the cards don't cover the place on the map. */
function isInSight({ map, padding }: RouteMapModel, place: Coordinates): boolean {
  const [spot] = map.toScreenPoints([place]);
  if (!spot) return false;
  // The extra 1 in the check lets a place exactly on the edge of the padding count as in sight. In
  // a window 800 high with a bottom padding of 392, y may be 408.
  const { x, y } = spot;
  return (
    x > 0 && x < window.innerWidth && y > 0 && y < window.innerHeight - (padding.bottom ?? 0) + 1
  );
}

/**
 * An item without its report still yields a card, with an empty id and no report content, so the
 * cards keep the indices of the list.
 */
function listReportCards({ chosen }: RouteMapModel): MarkerCard[] {
  return (chosen?.intelligence ?? []).map((item) => ({
    id: item.intelligence?.id ?? '',
    place: item.intelligence?.locationGcj02,
    content: <ReportContent routeId={chosen?.id ?? ''} item={item} />,
  }));
}

const listPointCards = (points: readonly Point[]): MarkerCard[] =>
  points.map((point, index) => ({
    id: point.id,
    place: point.locationGcj02,
    content: <PointContent point={point} number={index + 1} />,
  }));

interface ReportContentProps {
  routeId: string;
  item: ListIntelligenceResponse_Item;
}

function ReportContent({ routeId, item }: ReportContentProps) {
  if (!item.intelligence) return null;
  const { creator, content, poiName, locationGcj02, media } = item.intelligence;
  return (
    <>
      <header className={styles.heading}>
        <Avatar url={creator?.avatarUrl} size={20} />
        <h2>{creator?.nickname}</h2>
        <span>提供了情报</span>
      </header>
      <p className={styles.text}>{content}</p>
      <Whereabouts name={poiName} place={locationGcj02} />
      <PhotoRow photos={media} columns={3} />
      <ReportFoot routeId={routeId} item={item} />
    </>
  );
}

/**
 * Types that are missing here get no name, and Whereabouts then shows the distance alone or
 * nothing.
 */
const pointKinds: Partial<Record<PointType, string>> = {
  [PointType.SEGMENT]: '路段',
  [PointType.POI]: '途经点',
};

function PointContent({ point, number }: { point: Point; number: number }) {
  const { name, description, type, locationGcj02 } = point;
  return (
    <>
      <header className={styles.heading}>
        <span className={styles.number}>{number}</span>
        <h2>{name}</h2>
      </header>
      <p className={styles.text}>{description}</p>
      <Whereabouts name={pointKinds[type] ?? ''} place={locationGcj02} />
      <PhotoRow photos={listPhotos(point)} columns={3} scrolls />
    </>
  );
}

/** The name of the place, and the user's distance to it if it is known. */
function Whereabouts({ name, place }: { name: string; place: Coordinates | undefined }) {
  const person = useCurrentLocation();
  // Zero stands for an unknown distance, so a user exactly at the place sees none either. The
  // distance comes in kilometres and is needed in metres: 1.2 becomes 1200.
  const metres = person && place ? distanceKm(person, place) * 1000 : 0;
  if (!name && metres === 0) return null;
  return (
    <p className={styles.place}>
      <MapPin size={14} aria-hidden />
      {name && <span>{name}</span>}
      {metres > 0 && <span>{`距你${formatDistanceToPlace(metres)}`}</span>}
    </p>
  );
}
