import { useLeavePage } from '#/navigation/pageHooks';
import backUrl from '../assets/ic_back.svg';
import closeUrl from '../assets/ic_close.svg';
import { AssetIcon } from './AssetIcon';
import styles from './appBar.module.css';

interface NavBackButtonProps {
  isClose?: boolean;
  /** Runs instead of going back. */
  onClick?: () => unknown;
}

/** Goes to the page beneath, or to the main page when there is none. A back guard can ask first. */
export function NavBackButton({ isClose = false, onClick }: NavBackButtonProps) {
  const leavePage = useLeavePage();
  return (
    <button
      type="button"
      className={styles.back}
      aria-label={isClose ? '关闭' : '返回'}
      onClick={() => (onClick ? onClick() : leavePage())}
    >
      <AssetIcon src={isClose ? closeUrl : backUrl} color="currentColor" />
    </button>
  );
}
