import { type RefObject, useCallback, useEffect, useRef, useState } from 'react';
import { usePageCovered } from '#/navigation/pageHooks';
import { waitForRest } from '#/navigation/rest';
import type { CameraPosition } from '#/platform/map/camera';
import { MapViewController } from '#/platform/map/MapViewController';
import type { MapEngine } from '#/platform/map/mapEngine';
import { moveElement } from '#/platform/moveElement';

export function useMapViewController(camera?: Partial<CameraPosition>): MapViewController {
  return useState(() => new MapViewController(camera))[0];
}

export interface MapLimits {
  minZoom?: number;
  maxZoom?: number;
}

interface DrawnMap {
  /** "failed" if the phone can't draw maps or no tile could be loaded. */
  state: 'loading' | 'shown' | 'failed';
  /** True when the first tile is loaded. */
  hasLand: boolean;
  /** A picture of the map, shown while the page is covered and until the map is drawn again. */
  pictureUrl: string | undefined;
  retry: () => void;
}

/**
 * Draws the controller's map in `container` while the page is visible. A phone can hold only a few maps, so a covered
 * page releases its map and shows a picture of it. A drawn map contains `content`, so that drags on the markers move
 * the map.
 */
export function useDrawnMap(
  controller: MapViewController,
  container: RefObject<HTMLElement | null>,
  content: RefObject<HTMLElement | null>,
  { minZoom, maxZoom }: MapLimits,
): DrawnMap {
  const isCovered = usePageCovered();
  const [state, setState] = useState<DrawnMap['state']>('loading');
  const [hasLand, setHasLand] = useState(false);
  const [attempt, setAttempt] = useState(0);
  const [pictureUrl, showPicture] = usePicture();

  // biome-ignore lint/correctness/useExhaustiveDependencies: another attempt begins anew
  useEffect(() => {
    const element = container.current;
    const markers = content.current;
    const home = markers?.parentElement;
    if (isCovered || !element || !markers || !home) return;
    let engine: MapEngine | undefined;
    let isOver = false;
    let isWorthPicture = false;

    const draw = async () => {
      await waitForRest();
      const { createMapEngine, fetchMapWorker } = await import('#/platform/map/mapEngine');
      await fetchMapWorker();
      if (isOver) return;
      engine = await createMapEngine({
        container: element,
        camera: controller.cameraPosition,
        minZoom,
        maxZoom,
        events: controller,
        onLand: () => {
          isWorthPicture = true;
          setHasLand(true);
        },
        onRest: (hasLand) => {
          setState(hasLand ? 'shown' : 'failed');
          void showPicture(undefined);
          controller.completions.emit(hasLand);
        },
      });
      if (isOver) {
        engine.close();
        return;
      }
      engine.takeIn(markers);
      controller.attach(engine);
    };
    draw().catch((error) => {
      console.debug('no map:', error);
      if (isOver) return;
      setState('failed');
      controller.completions.emit(false);
    });
    return () => {
      isOver = true;
      if (!engine) return;
      const left = engine;
      setHasLand(false);
      // Don't wait for the picture: the next map may be drawn before this one is closed.
      moveElement(markers, home);
      controller.attach(undefined);
      // Keep the earlier picture if no tile was loaded.
      if (!isWorthPicture) return left.close();
      // Without the picture, the place would be empty for a moment.
      void left
        .takePicture()
        .then(showPicture)
        .then(() => left.close());
    };
  }, [controller, container, content, isCovered, minZoom, maxZoom, attempt]);

  const retry = useCallback(() => {
    setState('loading');
    setAttempt((count) => count + 1);
  }, []);
  return { state, hasLand, pictureUrl, retry };
}

const nextFrame = () => new Promise(requestAnimationFrame);

/**
 * The URL of the latest picture, and a function that shows another one and resolves when it is painted. The URL is
 * revoked when the next picture replaces it and when the page closes.
 */
function usePicture(): [string | undefined, (picture: Blob | undefined) => Promise<void>] {
  const [url, setUrl] = useState<string>();
  const isThere = useRef(true);
  useEffect(() => {
    isThere.current = true;
    return () => {
      isThere.current = false;
    };
  }, []);
  useEffect(() => () => URL.revokeObjectURL(url ?? ''), [url]);
  const show = useCallback(async (picture: Blob | undefined) => {
    if (!isThere.current) return;
    const next = picture && URL.createObjectURL(picture);
    setUrl(next);
    if (!next) return;
    const image = new Image();
    image.src = next;
    await image.decode().catch(() => {});
    // The element is painted in one of the next two frames.
    await nextFrame();
    await nextFrame();
  }, []);
  return [url, show];
}
