import { type CSSProperties, useEffect, useState } from 'react';
import styles from './image.module.css';
import { listPictureSizes } from './pictureSizes';

interface AppImageProps {
  /** A web address, a `blob:` address of a file, or one of the app's own pictures. */
  src: string | undefined;
  /** What the picture shows; left out where the text beside it says so already. */
  alt?: string;
  width?: number;
  /** "auto" takes the picture's own shape, which moves what stands below it when it arrives. */
  height?: number | 'auto';
  fit?: 'cover' | 'contain' | 'fill';
  /** The corners' radius; "circle" for faces. */
  radius?: number | 'circle';
  /** Shown while there is no picture, in place of plain grey. */
  placeholder?: string;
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
  height,
  fit = 'cover',
  radius,
  placeholder,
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

  const box: CSSProperties = {
    width,
    height,
    borderRadius: radius === 'circle' ? '50%' : radius,
    '--placeholder': placeholder && `url("${placeholder}")`,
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
      sizes={height === 'auto' ? `${width ?? 375}px` : `auto, ${width ?? 375}px`}
      srcSet={listPictureSizes(src)}
      src={src}
      // Marked on the element itself: a list of pictures isn't drawn anew for each that arrives.
      onLoad={({ currentTarget }) => currentTarget.setAttribute('data-loaded', '')}
      onError={() => {
        setFailures(failures + 1);
        setIsBroken(true);
      }}
    />
  );
}
