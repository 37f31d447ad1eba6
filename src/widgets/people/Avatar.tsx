import type { CSSProperties } from 'react';
import placeholderUrl from '../assets/avatar_placeholder.svg';
import { AppImage } from '../image/AppImage';

interface AvatarProps {
  url: string | undefined;
  /** Left out where the page's styles give it. */
  size?: number;
  className?: string;
  style?: CSSProperties;
}

/** Somebody's picture, with a stand-in for those who have none. */
export function Avatar({ url, size, ...rest }: AvatarProps) {
  return (
    <AppImage
      src={url}
      width={size}
      height={size}
      radius="circle"
      placeholder={placeholderUrl}
      {...rest}
    />
  );
}
