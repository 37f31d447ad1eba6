import { type RefObject, useCallback, useEffect, useRef, useState } from 'react';
import { usePageCovered } from '#/navigation/pageHooks';
import { waitForRest } from '#/navigation/rest';
import type { CameraPosition } from '#/platform/map/camera';
import { MapViewController } from '#/platform/map/MapViewController';
import type { MapEngine } from '#/platform/map/mapEngine';

export function useMapViewController(camera?: Partial<CameraPosition>): MapViewController {
  return useState(() => new MapViewController(camera))[0];
}

export interface MapLimits {
  minZoom?: number;
  maxZoom?: number;
}

interface DrawnMap {
  /** A phone may be unable to draw maps, or has no network to fetch one. */
  state: 'loading' | 'shown' | 'failed';
  /** There is something to see of it already. */
  hasLand: boolean;
  /** Stands in for the map of a covered page, and until it is drawn again. */
  pictureUrl: string | undefined;
  retry: () => void;
}

/**
 * Draws the controller's map in the element while its page can be seen. A phone holds few maps at once,
 * so a covered page gives its own back and keeps a picture of it. A drawn map takes `content` into itself, and
 * hears the fingers that begin there.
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
      const { createMapEngine } = await import('#/platform/map/mapEngine');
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
          showPicture(undefined);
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
      setState('failed');
      controller.completions.emit(false);
    });
    return () => {
      isOver = true;
      if (!engine) return;
      const left = engine;
      setHasLand(false);
      // At once: the next map may be there before this one has closed.
      home.append(markers);
      controller.attach(undefined);
      // Without land the picture from before is the better one.
      if (!isWorthPicture) return left.close();
      void left.takePicture().then((picture) => {
        left.close();
        showPicture(picture);
      });
    };
  }, [controller, container, content, isCovered, minZoom, maxZoom, attempt]);

  const retry = useCallback(() => {
    setState('loading');
    setAttempt((count) => count + 1);
  }, []);
  return { state, hasLand, pictureUrl, retry };
}

/** The address of the latest picture, which is let go with the next one and with the page. */
function usePicture(): [string | undefined, (picture: Blob | undefined) => void] {
  const [url, setUrl] = useState<string>();
  const isThere = useRef(true);
  useEffect(() => {
    isThere.current = true;
    return () => {
      isThere.current = false;
    };
  }, []);
  useEffect(() => () => URL.revokeObjectURL(url ?? ''), [url]);
  const show = useCallback((picture: Blob | undefined) => {
    if (isThere.current) setUrl(picture && URL.createObjectURL(picture));
  }, []);
  return [url, show];
}
