import type { CSSProperties } from 'react';
import placeholderUrl from '../assets/avatar_placeholder.svg';
import { AppImage } from '../image/AppImage';

interface AvatarProps {
  url: string | undefined;
  /** Leave it out when the page's styles set the size. */
  size?: number;
  className?: string;
  style?: CSSProperties;
}

/** The picture of a person, with a placeholder. */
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
