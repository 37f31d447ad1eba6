/*
 * Finds the image on the page that shows a given media item and overlaps the viewer's area.
 */
import { getMediaDisplaySource, type MediaItem } from '#/platform/media/mediaItem';

/** The item's picture on the page beneath the viewer. Undefined when it is not visible there. */
export function findThumbnail(
  item: MediaItem,
  viewer: Element,
  tapped?: Element,
): HTMLImageElement | undefined {
  // Compared with the src attribute as written, not with the resolved address.
  const addresses = [getMediaDisplaySource(item), item.localThumbUri, item.remoteThumbUrl];
  const inTapped = tapped instanceof HTMLImageElement ? tapped : tapped?.querySelector('img');
  // The tapped image comes first, so it wins when the same picture appears twice. It needs no
  // matching address.
  const candidates = [...(inTapped ? [inTapped] : []), ...document.images];
  return candidates.find(
    (image) =>
      (image === inTapped || addresses.includes(image.getAttribute('src') ?? '')) &&
      !viewer.contains(image) &&
      isInView(image, viewer),
  );
}

/**
 * Images that merely touch an edge or have no width do not count.
 */
function isInView(image: HTMLImageElement, viewer: Element): boolean {
  const { top, bottom, left, right, width } = image.getBoundingClientRect();
  const screen = viewer.getBoundingClientRect();
  const isOnScreen =
    top < screen.bottom && bottom > screen.top && left < screen.right && right > screen.left;
  return width > 0 && isOnScreen && getComputedStyle(image).visibility === 'visible';
}
