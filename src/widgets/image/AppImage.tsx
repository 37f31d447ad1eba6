import { type CSSProperties, useEffect, useEffectEvent, useMemo, useState } from 'react';
import styles from './image.module.css';
import { choosePictureSize, findShownSize, rememberShownSize } from './pictureSizes';

interface AppImageProps {
  /** A web address, a `blob:` address or one of the app's own pictures. */
  src: string | undefined;
  /** Leave it out where the text beside the picture says the same. */
  alt?: string;
  width?: number;
  /** The approximate width of the box when the page's styles set it instead of `width`. */
  shownWidth?: number;
  /** "auto" keeps the picture's aspect ratio. Content below moves when the picture arrives. */
  height?: number | 'auto';
  fit?: 'cover' | 'contain' | 'fill';
  /** The corner radius; "circle" for faces. */
  radius?: number | 'circle';
  /** Shown instead of plain grey while there is no picture. */
  placeholder?: string;
  /** Another address of the same picture. If a page has already shown it, it stays visible until `src` has loaded. */
  preview?: string;
  /** The width of the uncropped picture divided by the width of the box; see `readCrop`. */
  crop?: number;
  className?: string;
  style?: CSSProperties;
}

const maxRetries = 3;
const retryDelayMs = 100;

interface Failures {
  /** The count starts again for another picture. */
  src?: string | undefined;
  count: number;
  isRecent: boolean;
}

const noFailures: Failures = { count: 0, isRecent: false };

/**
 * The picture component of all pages. `width` and `height` or the page's styles set the size of its box, so the layout
 * doesn't move when the picture arrives. Long lists have many of them, so it has no effects once the picture is there.
 */
export function AppImage({
  src,
  alt = '',
  width,
  shownWidth = width ?? 375,
  height,
  fit = 'cover',
  radius,
  placeholder,
  preview = src,
  crop,
  className = '',
  style,
}: AppImageProps) {
  const [latest, setLatest] = useState(noFailures);
  const failures = latest.src === src ? latest : noFailures;
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the size that was there at the start
  const shownSize = useMemo(() => preview && findShownSize(preview), [src]);
  const sized = choosePictureSize(src ?? '', shownWidth, crop);
  // Not the picture itself as its own placeholder: the browser would request it twice.
  const standIn = (shownSize !== sized && shownSize) || placeholder;
  const box: CSSProperties = { width, height };
  if (radius) box.borderRadius = radius === 'circle' ? '50%' : radius;
  if (standIn) box['--placeholder'] = `url("${standIn}")`;
  Object.assign(box, style);
  const classes = `${styles.image} ${className}`;

  if (!src || failures.isRecent) {
    const name = alt ? { role: 'img', 'aria-label': alt } : {};
    return (
      <>
        <span className={classes} style={box} {...name} />
        {src && (
          <Retry
            failures={failures.count}
            onRetry={() => setLatest({ ...latest, isRecent: false })}
          />
        )}
      </>
    );
  }
  if (fit !== 'cover') box.objectFit = fit;
  return (
    <img
      key={src}
      className={classes}
      style={box}
      alt={alt}
      loading="lazy"
      decoding={shownSize === sized ? 'sync' : 'async'}
      src={sized}
      onLoad={({ currentTarget }) => {
        if (sized !== src) rememberShownSize(src, sized);
        void showWhenDecoded(currentTarget);
      }}
      onError={() => setLatest({ src, count: failures.count + 1, isRecent: true })}
    />
  );
}

/** Retries soon, and after `maxRetries` failures when the network is back. */
function Retry({ failures, onRetry }: { failures: number; onRetry: () => void }) {
  const retry = useEffectEvent(onRetry);
  useEffect(() => {
    if (failures <= maxRetries) {
      const timer = setTimeout(retry, retryDelayMs);
      return () => clearTimeout(timer);
    }
    window.addEventListener('online', retry);
    return () => window.removeEventListener('online', retry);
  }, [failures]);
  return null;
}

/** Sets an attribute on the element instead of state, so that a list doesn't render again for each picture. */
async function showWhenDecoded(image: HTMLImageElement): Promise<void> {
  await image.decode().catch(() => {}); // fails when the element has left the page
  image.setAttribute('data-loaded', '');
}
