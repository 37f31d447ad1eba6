import type { CSSProperties, ReactNode } from 'react';
import { PageTitle } from '#/navigation/PageTitle';
import styles from './appBar.module.css';
import { NavBackButton } from './NavBackButton';

interface PageAppBarProps {
  title?: ReactNode;
  isTitleCentered?: boolean;
  hasBackButton?: boolean;
  isCloseButton?: boolean;
  onBack?: () => unknown;
  /** Takes the back button's place. */
  leading?: ReactNode;
  actions?: ReactNode;
  hasLine?: boolean;
  className?: string;
  style?: CSSProperties;
}

/**
 * The bar at the top of a page. A page with its own colours sets `--app-bar-background`,
 * `--app-bar-title` and `--app-bar-icon` on itself or on the bar.
 */
export function PageAppBar({
  title,
  isTitleCentered = true,
  hasBackButton = true,
  isCloseButton,
  onBack,
  leading,
  actions,
  hasLine,
  className = '',
  style,
}: PageAppBarProps) {
  return (
    <header
      className={`${styles.bar} ${className}`}
      style={style}
      data-centered={isTitleCentered}
      data-line={hasLine}
    >
      <div className={styles.leading}>
        {leading ?? (hasBackButton && <NavBackButton isClose={isCloseButton} onClick={onBack} />)}
      </div>
      {typeof title === 'string' ? <PageTitle className={styles.title}>{title}</PageTitle> : title}
      <div className={styles.actions}>{actions}</div>
    </header>
  );
}
