import 'photoswipe/style.css';
import PhotoSwipe, { type SlideData } from 'photoswipe';
import {
  getMediaDisplaySource,
  getMediaDisplayThumb,
  type MediaItem,
} from '#/platform/media/mediaItem';
import { sharedPlayer } from '#/platform/player/sharedPlayer';
import { buildSrcSet } from '../image/pictureSizes';
import { findThumbnail } from './findThumbnail';
import type { MediaViewerArgs } from './openMediaViewer';

type Slide = NonNullable<PhotoSwipe['currSlide']>;

export type PictureStatus = 'loading' | 'shown' | 'failed';

interface MediaStageHooks {
  onIndexChange(index: number): void;
  onPictureStatus(status: PictureStatus): void;
  /** True while the item is dragged or animated in or out. Hide the controls over it meanwhile. */
  onSliding(isSliding: boolean): void;
  onTap(): void;
  onLongPress(): void;
  onClosed(): void;
}

const longPressMs = 500;
/** Larger than any screen, so that even small pictures are scaled to fit. */
const longSide = 4000;

/** The swipeable, zoomable items of the viewer. Sets the size of each slide when its picture has loaded. */
export class MediaStage {
  private readonly swipe: PhotoSwipe;
  private readonly items: readonly MediaItem[];
  private longPress: ReturnType<typeof setTimeout> | undefined;
  private isHeld = false;
  private isSliding = false;

  constructor(
    private readonly container: HTMLElement,
    { items, index, thumbnail }: MediaViewerArgs,
    private readonly hooks: MediaStageHooks,
  ) {
    this.items = items;
    this.swipe = new PhotoSwipe({
      dataSource: items.map((item, place) =>
        this.describe(
          item,
          findThumbnail(item, container, place === index ? thumbnail : undefined),
        ),
      ),
      index,
      appendToEl: container,
      getViewportSizeFn: () => ({ x: container.clientWidth, y: container.clientHeight }),
      tapAction: hooks.onTap,
      imageClickAction: hooks.onTap,
      bgClickAction: hooks.onTap,
      secondaryZoomLevel: ({ fit }) => fit * 2.5,
      maxZoomLevel: ({ fit }) => fit * 5,
      bgOpacity: 1,
      spacing: 0.04,
      loop: false,
      pinchToClose: false,
      // The page stack manages the focus.
      trapFocus: false,
      returnFocus: false,
      showAnimationDuration: 280,
      hideAnimationDuration: 280,
      errorMsg: '',
      close: false,
      counter: false,
      zoom: false,
      arrowPrev: false,
      arrowNext: false,
    });
    this.followThumbnails(thumbnail);
    this.followSizes();
    this.followDrag();
    this.followLongPress();
    this.showVideos();
    this.swipe.on('change', () => {
      hooks.onIndexChange(this.swipe.currIndex);
      this.reportPicture();
    });
    this.swipe.on('loadComplete', () => this.reportPicture());
    this.swipe.on('openingAnimationStart', () => hooks.onSliding(false));
    this.swipe.on('close', () => hooks.onSliding(true));
    this.swipe.on('destroy', () => hooks.onClosed());
    this.swipe.on('keydown', (event) => {
      if (container.closest('[inert]')) event.preventDefault();
    });
    this.swipe.init();
  }

  /** Before the end of the opening animation, the library would ignore it. */
  close(): void {
    if (this.swipe.opener.isOpen) this.swipe.close();
    else this.swipe.on('openingAnimationEnd', () => this.swipe.close());
  }

  reloadPicture(): void {
    this.swipe.refreshSlideContent(this.swipe.currIndex);
  }

  /** Closes without an animation, because the page is already gone. */
  dispose(): void {
    clearTimeout(this.longPress);
    this.swipe.element?.remove();
    if (this.swipe.opener.isOpening) {
      this.swipe.on('openingAnimationEnd', () => this.swipe.destroy());
    } else if (!this.swipe.isDestroying) this.swipe.destroy();
  }

  private describe(item: MediaItem, thumbnail?: HTMLImageElement): SlideData {
    const source = getMediaDisplaySource(item);
    const { clientWidth, clientHeight } = this.container;
    const width = item.width || thumbnail?.naturalWidth || clientWidth;
    const height = item.height || thumbnail?.naturalHeight || clientHeight;
    return {
      type: item.type === 'video' ? 'video' : 'image',
      src: source,
      srcset: buildSrcSet(source),
      msrc: thumbnail?.currentSrc || getMediaDisplayThumb(item),
      thumbCropped: true,
      ...enlarge(width, height),
    };
  }

  private followThumbnails(tapped?: Element): void {
    const { swipe, container, items } = this;
    const first = swipe.options.index;
    const find = (index: number) =>
      findThumbnail(items[index] as MediaItem, container, index === first ? tapped : undefined);
    // PhotoSwipe also accepts no thumbnail: the item then fades.
    swipe.addFilter('thumbEl', (_, _data, index) => find(index) as HTMLElement);
    // The picture seems to leave the page beneath, so its place there is empty meanwhile.
    let hidden: HTMLElement | undefined;
    const show = () => hidden?.style.removeProperty('opacity');
    const hide = () => {
      show();
      hidden = find(swipe.currIndex);
      hidden?.style.setProperty('opacity', '0');
    };
    swipe.on('openingAnimationStart', hide);
    swipe.on('change', () => swipe.opener.isOpen && hide());
    swipe.on('destroy', show);
    // On a desktop the app is centred in the window.
    const getLeft = () => container.getBoundingClientRect().left;
    swipe.addFilter('thumbBounds', (bounds) => {
      if (bounds) bounds.x -= getLeft();
      return bounds as NonNullable<typeof bounds>;
    });
    swipe.on('updateScrollOffset', () => {
      swipe.offset.x = getLeft();
    });
    swipe.addFilter('useContentPlaceholder', () => true);
    swipe.addFilter('placeholderSrc', (_, { data }) => data.msrc || false);
  }

  private followSizes(): void {
    const { swipe, container } = this;
    const measureCurrent = () => swipe.currSlide && this.measure(swipe.currSlide);
    swipe.on('afterSetContent', ({ slide }) => {
      this.measure(slide);
      slide.getPlaceholderElement()?.addEventListener('load', () => this.measure(slide));
    });
    swipe.on('loadComplete', ({ slide }) => this.measure(slide));
    swipe.on('openingAnimationEnd', measureCurrent);
    container.addEventListener('loadedmetadata', measureCurrent, { capture: true });
  }

  private measure(slide: Slide): void {
    if (!this.swipe.opener.isOpen) return;
    const size = readSize(slide);
    if (!size || isAlike(size, slide)) return;
    for (const sized of [slide, slide.content, slide.data]) Object.assign(sized, size);
    slide.resize();
  }

  private followDrag(): void {
    const { swipe } = this;
    const readOffset = ({ pan, bounds }: Slide) => pan.y - bounds.center.y;

    swipe.on('verticalDrag', (event) => {
      const { currSlide } = swipe;
      if (!currSlide) return;
      event.preventDefault();
      this.slide(true);
      currSlide.pan.y = event.panY;
      currSlide.applyCurrentZoomPan();
    });
    swipe.on('zoomPanUpdate', ({ slide }) => {
      if (!this.isSliding || !swipe.bg || swipe.isDestroying) return;
      const offset = Math.abs(readOffset(slide));
      const { x, y } = swipe.viewportSize;
      swipe.bg.style.opacity = String(Math.max(0, 1 - offset / (Math.hypot(x, y) / 2)));
      if (offset === 0) this.slide(false);
    });
    swipe.on('pointerUp', ({ originalEvent }) => {
      const { currSlide } = swipe;
      if (!this.isSliding || !currSlide || originalEvent.type === 'pointercancel') return;
      const limit = swipe.viewportSize.y / Math.max(10, 3 * devicePixelRatio);
      // PhotoSwipe handles the end of the drag after this event and moves the item back. Close after that.
      if (Math.abs(readOffset(currSlide)) > limit) queueMicrotask(() => swipe.close());
      // A touch has stopped the item while it moved back. Let it continue.
      else if (!swipe.gestures.isDragging) currSlide.panTo(currSlide.pan.x, currSlide.pan.y);
    });
  }

  private slide(isSliding: boolean): void {
    if (this.isSliding === isSliding) return;
    this.isSliding = isSliding;
    this.hooks.onSliding(isSliding);
  }

  private followLongPress(): void {
    const { swipe } = this;
    const stopWaiting = () => clearTimeout(this.longPress);
    swipe.on('pointerDown', () => {
      stopWaiting();
      this.isHeld = false;
      this.longPress = setTimeout(() => {
        const { isDragging, isMultitouch } = swipe.gestures;
        if (isDragging || isMultitouch) return;
        this.isHeld = true;
        this.hooks.onLongPress();
      }, longPressMs);
    });
    swipe.on('pointerMove', (event) => {
      if (this.isHeld) event.preventDefault();
    });
    swipe.on('pointerUp', (event) => {
      stopWaiting();
      // The end of a long press is not a tap.
      if (this.isHeld) event.preventDefault();
    });
    // Prevents the browser's own menu for pictures, and a click on the sheet that the long press has opened.
    this.container.addEventListener('contextmenu', (event) => event.preventDefault());
    this.container.addEventListener('touchend', (event) => {
      if (this.isHeld && event.cancelable) event.preventDefault();
    });
  }

  private showVideos(): void {
    const { swipe } = this;
    swipe.on('contentLoad', (event) => {
      const { content } = event;
      if (content.type !== 'video') return;
      event.preventDefault();
      content.element = document.createElement('div');
      content.element.className = 'pswp__img';
      content.onLoaded();
    });
    swipe.on('contentActivate', ({ content }) => {
      if (content.type !== 'video') return;
      content.element?.append(sharedPlayer.getView());
      if (content.slide && sharedPlayer.holds(content.data.src ?? '')) this.measure(content.slide);
    });
    // The next viewer moves the shared player. Moving it out of this viewer then would pause the new video.
    swipe.on('destroy', () => swipe.element?.querySelector('video')?.remove());
    // Keep the thumbnail visible behind the video until its first frame.
    swipe.addFilter(
      'isKeepingPlaceholder',
      (isKept, content) => isKept || content.type === 'video',
    );
  }

  private reportPicture(): void {
    const content = this.swipe.currSlide?.content;
    if (!content || content.type === 'video') return;
    const isFailed = content.isError();
    const isShown = content.state === 'loaded';
    this.hooks.onPictureStatus(isFailed ? 'failed' : isShown ? 'shown' : 'loading');
  }
}

interface Size {
  width: number;
  height: number;
}

/** The size of the video or picture, else of its thumbnail. Undefined until one of them has loaded. */
function readSize(slide: Slide): Size | undefined {
  const video = slide.content.element?.querySelector('video');
  if (video?.videoWidth) return enlarge(video.videoWidth, video.videoHeight);
  for (const element of [slide.content.element, slide.getPlaceholderElement()]) {
    if (element instanceof HTMLImageElement && element.naturalWidth > 0) {
      return enlarge(element.naturalWidth, element.naturalHeight);
    }
  }
  return undefined;
}

function enlarge(width: number, height: number): Size {
  const scale = longSide / Math.max(width, height);
  return { width: width * scale, height: height * scale };
}

/** True when the aspect ratios differ only by rounding. */
function isAlike(one: Size, other: Size): boolean {
  const slack = longSide / 100;
  return Math.abs(one.width - other.width) < slack && Math.abs(one.height - other.height) < slack;
}
