import { type RefObject, useLayoutEffect, useRef } from 'react';
import type { Coordinates } from '#/platform/location/geoPoint';
import type { MapViewController } from '#/platform/map/MapViewController';
import type { ScreenPoint } from '#/platform/map/mapEngine';

/** About the interval between two positions of a moving person. */
const glideMs = 1000;
/** Shorter moves aren't animated: nobody would see them. */
const minGlidePixels = 2;

interface Glide {
  position: Coordinates;
  /** The offset from the new position to the old one, in pixels. */
  way: ScreenPoint;
  startedAt: number;
}

/**
 * Animates a marker that has moved: the element is at the new position at once, and its content follows from the old
 * one. Without a controller, nothing is animated.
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
    if (Math.hypot(way.x, way.y) < minGlidePixels || prefersStillness()) return;
    last.current.way = way;
    content.current?.animate({ translate: [`${way.x}px ${way.y}px`, '0px 0px'] }, glideMs);
  }, [controller, content, latitude, longitude]);
}

const isOnScreen = ({ x, y }: ScreenPoint) =>
  x > 0 && y > 0 && x < screen.width && y < screen.height;

const prefersStillness = () => matchMedia('(prefers-reduced-motion: reduce)').matches;
