/*
 * Shows one downloaded route as a card, with a button that opens the route or, in selection mode,
 * a checkbox. The row keeps no state: the list passes in the selection and handles the toggling.
 */
import { Checkbox } from '#/widgets/controls/Checkbox';
import { PillButton } from '#/widgets/controls/PillButton';
import { openRouteDetail } from '../routes';
import type { OfflineRoute } from '../shared/offlineRoutes';
import { TrackCard } from '../shared/TrackCard';
import styles from './offlineRoutes.module.css';

interface OfflineRouteRowProps {
  offline: OfflineRoute;
  /** Undefined while the list isn't in selection mode. */
  isSelected: boolean | undefined;
  /**
   * Called by the checkbox only, so it can't fire outside selection mode.
   */
  onToggle: () => void;
}

export function OfflineRouteRow({ offline, isSelected, onToggle }: OfflineRouteRowProps) {
  // The cover, the first category and its first label may each be missing. If the first category
  // is empty, no label is shown, even when a later category has some.
  const { route, creator } = offline;
  return (
    <li className={styles.row}>
      <TrackCard
        picture={route.cover?.url}
        label={route.categories[0]?.labels[0]?.text}
        title={route.title}
        metres={route.totalMileageMeter}
        time={route.totalTime}
        climbMetres={route.totalClimbMeter}
        difficulty={route.difficulty}
        creator={creator}
      >
        {isSelected === undefined ? (
          <PillButton
            size="small"
            tone="dark"
            onClick={() => openRouteDetail({ localRouteId: route.id })}
          >
            查看轨迹
          </PillButton>
        ) : (
          <span className={styles.choice}>
            <Checkbox name={route.title} checked={isSelected} onChange={onToggle} />
          </span>
        )}
      </TrackCard>
    </li>
  );
}
