import { AssetIcon } from './AssetIcon';
import styles from './buttons.module.css';
import { useBusyAction } from './useBusyAction';

interface IconButtonProps {
  src: string;
  /** What the button does, for those who can't see it. */
  name: string;
  onClick: () => unknown;
  size?: number;
  color?: string;
}

export function IconButton({ src, name, onClick, size, color }: IconButtonProps) {
  const [run, isBusy] = useBusyAction(onClick);
  return (
    <button
      type="button"
      className={styles.iconLabel}
      aria-label={name}
      aria-busy={isBusy}
      onClick={run}
    >
      <AssetIcon src={src} size={size} color={color} />
    </button>
  );
}
