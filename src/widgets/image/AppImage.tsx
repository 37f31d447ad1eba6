import { type CSSProperties, useEffect, useState } from 'react';
import styles from './image.module.css';
import { buildSrcSet, findShownSize, rememberShownSize } from './pictureSizes';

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

/**
 * The picture component of all pages. `width` and `height` or the page's styles set the size of its box, so the layout
 * doesn't move when the picture arrives. The browser loads the size that fits the box.
 */
export function AppImage(props: AppImageProps) {
  return <ImageOfOneSource key={props.src} {...props} />;
}

function ImageOfOneSource({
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
  const [failures, setFailures] = useState(0);
  const [isBroken, setIsBroken] = useState(!src);

  useEffect(() => {
    if (!src || !isBroken) return;
    const tryAgain = () => setIsBroken(false);
    if (failures <= maxRetries) {
      const timer = setTimeout(tryAgain, retryDelayMs);
      return () => clearTimeout(timer);
    }
    // Most pictures fail because there is no network.
    window.addEventListener('online', tryAgain);
    return () => window.removeEventListener('online', tryAgain);
  }, [src, isBroken, failures]);

  const [shownSize] = useState(() => preview && findShownSize(preview));
  const standIn = shownSize || placeholder;
  const box: CSSProperties = {
    width,
    height,
    borderRadius: radius === 'circle' ? '50%' : radius,
    '--placeholder': standIn && `url("${standIn}")`,
    ...style,
  };
  const classes = `${styles.image} ${className}`;

  if (!src || isBroken) {
    return alt ? (
      <span className={classes} style={box} role="img" aria-label={alt} />
    ) : (
      <span className={classes} style={box} />
    );
  }
  return (
    <img
      className={classes}
      style={{ ...box, objectFit: fit }}
      alt={alt}
      loading="lazy"
      decoding="async"
      // Not `auto`: the browser would keep every picture in memory, together with the closed page around it.
      sizes={`${shownWidth}px`}
      srcSet={buildSrcSet(src, crop)}
      src={src}
      onLoad={({ currentTarget }) => showWhenDecoded(currentTarget)}
      onError={() => {
        setFailures(failures + 1);
        setIsBroken(true);
      }}
    />
  );
}

/** Sets an attribute on the element instead of state, so that a list doesn't render again for each picture. */
async function showWhenDecoded(image: HTMLImageElement): Promise<void> {
  rememberShownSize(image);
  await image.decode().catch(() => {}); // fails when the element has left the page
  image.setAttribute('data-loaded', '');
}
