import { type CSSProperties, useEffect, useState } from 'react';
import styles from './image.module.css';
import { findShownSize, listPictureSizes, rememberShownSize } from './pictureSizes';

interface AppImageProps {
  /** A web address, a `blob:` address of a file, or one of the app's own pictures. */
  src: string | undefined;
  /** What the picture shows; left out where the text beside it says so already. */
  alt?: string;
  width?: number;
  /** About how wide the page's styles make the box, where `width` doesn't say it. */
  shownWidth?: number;
  /** "auto" takes the picture's own shape, which moves what stands below it when it arrives. */
  height?: number | 'auto';
  fit?: 'cover' | 'contain' | 'fill';
  /** The corners' radius; "circle" for faces. */
  radius?: number | 'circle';
  /** Shown while there is no picture, in place of plain grey. */
  placeholder?: string;
  /** Another address of the picture: what a page has shown of it stays until this one is here. */
  preview?: string;
  /** How many times as wide as the box the picture is when its sides are cut off; see `readCrop`. */
  crop?: number;
  className?: string;
  style?: CSSProperties;
}

const retries = 3;
const retryPause = 100;

/**
 * The picture of all pages. Its box has its size from `width` and `height` or from the page's
 * styles, so that nothing moves when the picture arrives, and the browser fetches what the box needs.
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
    if (failures <= retries) {
      const timer = setTimeout(tryAgain, retryPause);
      return () => clearTimeout(timer);
    }
    // Most pictures that stay away do so for want of a network.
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
      // Not `auto`: the browser then keeps every picture in memory, with the closed page around it.
      sizes={`${shownWidth}px`}
      srcSet={listPictureSizes(src, crop)}
      src={src}
      onLoad={({ currentTarget }) => showWhenDecoded(currentTarget)}
      onError={() => {
        setFailures(failures + 1);
        setIsBroken(true);
      }}
    />
  );
}

/** Marked on the element itself: a list of pictures isn't drawn anew for each that arrives. */
async function showWhenDecoded(image: HTMLImageElement): Promise<void> {
  rememberShownSize(image);
  await image.decode().catch(() => {}); // fails for one that has left the page
  image.setAttribute('data-loaded', '');
}
