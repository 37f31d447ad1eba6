import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useSyncExternalStore,
} from 'react';
import type { Coordinates } from '#/platform/location/geoPoint';
import type { CameraPosition } from '#/platform/map/camera';
import type { MapViewController } from '#/platform/map/MapViewController';
import type { LineLook } from '#/platform/map/mapEngine';
import { useRetryOnline } from '../stateViews/useRetryOnline';
import styles from './map.module.css';
import { useGlide } from './useGlide';
import { type MapLimits, useDrawnMap } from './useMap';

interface AppMapViewProps extends MapLimits {
  controller: MapViewController;
  /** Markers and lines, and other content that doesn't move with the map. */
  children?: ReactNode;
}

const ControllerContext = createContext<MapViewController | undefined>(undefined);

/** Draws the controller's map. Fills its parent. */
export function AppMapView({ controller, children, ...limits }: AppMapViewProps) {
  const container = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const { state, hasLand, pictureUrl, retry } = useDrawnMap(controller, container, content, limits);
  useRetryOnline(state === 'failed' ? retry : undefined);
  return (
    // Without this, a drag on the map would also move the sheet or page that it lies on.
    <div
      className={styles.map}
      aria-busy={state === 'loading'}
      onTouchStart={(event) => event.stopPropagation()}
    >
      <div className={styles.canvas} ref={container} />
      {/* A drawn map moves the inner element into itself, so the outer one must have no other children. */}
      <div className={styles.content}>
        <div className={styles.content} ref={content}>
          {pictureUrl && <img className={styles.picture} src={pictureUrl} alt="" />}
          <ControllerContext value={controller}>{children}</ControllerContext>
        </div>
      </div>
      {state !== 'failed' && !hasLand && !pictureUrl && (
        <p className={styles.coming}>地图加载中…</p>
      )}
      {state === 'failed' && !hasLand && (
        <button type="button" className={styles.trouble} onClick={retry}>
          地图没有打开，点这里重试
        </button>
      )}
    </div>
  );
}

const anchors = { top: styles.top, center: styles.center, bottom: styles.bottom };

interface MapMarkerProps {
  position: Coordinates;
  /** The part of the marker that is at the position. */
  anchor?: keyof typeof anchors;
  /** Draws the marker above the others. */
  isRaised?: boolean | undefined;
  /** Animates changes of the position. */
  isMoving?: boolean;
  children: ReactNode;
}

/** Shows its children at a position of the surrounding map. */
export function MapMarker({
  position,
  anchor = 'bottom',
  isRaised,
  isMoving = false,
  children,
}: MapMarkerProps) {
  const controller = useContext(ControllerContext);
  const element = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const { latitude, longitude } = position;
  useLayoutEffect(() => {
    if (element.current) return controller?.pin(element.current, { latitude, longitude });
  }, [controller, latitude, longitude]);
  useGlide(content, position, isMoving ? controller : undefined);
  return (
    <div ref={element} className={`${styles.marker} ${isRaised ? styles.raised : ''}`} hidden>
      <div ref={content} className={anchors[anchor]}>
        {children}
      </div>
    </div>
  );
}

/** Returns a number from the camera of the surrounding map. Renders again when the number changes. */
export function useMapCamera(read: (camera: CameraPosition) => number): number | undefined {
  const controller = useContext(ControllerContext);
  return useSyncExternalStore(
    (listener) => controller?.cameraMoves.listen(listener) ?? (() => {}),
    () => controller && read(controller.cameraPosition),
  );
}

const zoomSteps = 4;

/** Returns the zoom of the surrounding map, rounded to quarters so that the component doesn't render in each frame. */
export const useMapZoom = (): number =>
  useMapCamera(({ zoom }) => Math.round(zoom * zoomSteps) / zoomSteps) ?? 0;

interface MapTrackProps {
  points: readonly Coordinates[];
  look: LineLook;
  onTap?: (() => void) | undefined;
}

const doubleTapMs = 300;

/** Draws a line on the surrounding map. */
export function MapTrack({ points, look, onTap }: MapTrackProps) {
  const controller = useContext(ControllerContext);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  /** Waits for a second tap, since a double tap only zooms, also on a line. */
  const tap = useEffectEvent(() => {
    const zoom = controller?.cameraPosition.zoom;
    clearTimeout(timer.current);
    timer.current = setTimeout(() => {
      if (controller?.cameraPosition.zoom === zoom) onTap?.();
    }, doubleTapMs);
  });
  const canBeTapped = onTap !== undefined;
  useEffect(() => {
    const line = controller?.addLine(look, points, canBeTapped ? tap : undefined);
    return () => {
      clearTimeout(timer.current);
      line?.remove();
    };
  }, [controller, points, look, canBeTapped]);
  return null;
}
