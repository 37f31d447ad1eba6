import { type PointerEvent, useEffect, useRef } from 'react';

const holdMs = 500;
/** A finger moves a little even when it is held still. */
const slackPx = 10;

/** Spread the returned handlers over the element. */
export function useLongPress(onLongPress: () => void) {
  const press = useRef({ x: 0, y: 0, timer: 0 });
  const end = () => clearTimeout(press.current.timer);
  useEffect(() => () => clearTimeout(press.current.timer), []);
  return {
    onPointerDown({ clientX: x, clientY: y }: PointerEvent) {
      end();
      press.current = { x, y, timer: window.setTimeout(onLongPress, holdMs) };
    },
    onPointerMove({ clientX, clientY }: PointerEvent) {
      const { x, y } = press.current;
      if (Math.hypot(clientX - x, clientY - y) > slackPx) end();
    },
    onPointerUp: end,
    onPointerCancel: end,
  };
}
