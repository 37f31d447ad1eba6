import { type RefObject, useLayoutEffect, useRef } from 'react';
import type { Coordinates } from '#/platform/location/geoPoint';
import type { MapViewController } from '#/platform/map/MapViewController';
import type { ScreenPoint } from '#/platform/map/mapEngine';

/** About as often people on their way tell where they are. */
const glideMs = 1000;
/** Pixels; on a map of a whole town nobody sees somebody walk. */
const shortestGlide = 2;

interface Glide {
  position: Coordinates;
  /** From the new position back to where the content was. */
  way: ScreenPoint;
  startedAt: number;
}

/**
 * For a marker that stands at its new position at once: its content begins at the old one and follows
 * evenly. Without a controller it jumps.
 */
export function useGlide(
  content: RefObject<HTMLElement | null>,
  { latitude, longitude }: Coordinates,
  controller: MapViewController | undefined,
): void {
  const last = useRef<Glide>(undefined);
  useLayoutEffect(() => {
    const position = { latitude, longitude };
    const before = last.current;
    const startedAt = performance.now();
    last.current = { position, way: { x: 0, y: 0 }, startedAt };
    if (!before || !controller) return;
    const [from, to] = controller.toScreenPoints([before.position, position]);
    if (!from || !to || !isOnScreen(to)) return;
    const rest = Math.max(0, 1 - (startedAt - before.startedAt) / glideMs);
    const way = {
      x: from.x - to.x + before.way.x * rest,
      y: from.y - to.y + before.way.y * rest,
    };
    if (Math.hypot(way.x, way.y) < shortestGlide || prefersStillness()) return;
    last.current.way = way;
    content.current?.animate({ translate: [`${way.x}px ${way.y}px`, '0px 0px'] }, glideMs);
  }, [controller, content, latitude, longitude]);
}

const isOnScreen = ({ x, y }: ScreenPoint) =>
  x > 0 && y > 0 && x < screen.width && y < screen.height;

const prefersStillness = () => matchMedia('(prefers-reduced-motion: reduce)').matches;
