/*
 * Combines `AssetIcon` with a label-less `IconLabelButton`, which takes its accessible name from
 * `name` and ignores taps while a promise from `onClick` is pending.
 */
import { AssetIcon } from './AssetIcon';
import { IconLabelButton } from './IconLabelButton';

interface IconButtonProps {
  src: string;
  /** The accessible name. */
  name: string;
  onClick: () => unknown;
  size?: number;
  color?: string;
}

export function IconButton({ src, name, onClick, size, color }: IconButtonProps) {
  const icon = <AssetIcon src={src} size={size} color={color} />;
  return <IconLabelButton icon={icon} name={name} onClick={onClick} />;
}
