/*
 * Draws the content of the markers on route maps: photos, named points, the label at the end of a
 * line, and the two ends of a track. The components keep no state and don't place themselves;
 * selection, the choice of visible names and the tap handlers come in as props.
 */
import { Flag } from 'lucide-react';
import { AppImage } from '#/widgets/image/AppImage';
import { formatRouteLength } from '../routeFigures';
import styles from './routeMarkers.module.css';

/**
 * `isSelected` goes straight to `aria-pressed`. React leaves the attribute out for undefined, so
 * such a marker is announced as a plain button and not as a toggle that is off.
 */
interface SelectableProps {
  /** Undefined if a tap opens a page and selects nothing. */
  isSelected: boolean | undefined;
  onTap: () => void;
}

export function PhotoMarker({
  photoUrl,
  label,
  isSelected,
  onTap,
}: SelectableProps & { photoUrl: string; label: string }) {
  return (
    <button
      type="button"
      className={styles.photo}
      aria-pressed={isSelected}
      aria-label={`照片 ${label}`}
      onClick={onTap}
    >
      <AppImage src={photoUrl} width={16} height={16} />
    </button>
  );
}

interface PointMarkerProps extends SelectableProps {
  name: string;
  /** False if the name would cover something else. The selected point always shows its name. */
  hasName: boolean;
}

/**
 * The name stays in `aria-label` even when its text is hidden, so screen readers can still tell
 * the points apart.
 */
export function PointMarker({ name, hasName, isSelected, onTap }: PointMarkerProps) {
  return (
    <button
      type="button"
      className={styles.point}
      aria-pressed={isSelected}
      aria-label={name}
      onClick={onTap}
    >
      {(hasName || isSelected) && <span className={styles.name}>{name}</span>}
      <span className={styles.dot} />
    </button>
  );
}

interface RouteLabelProps {
  title: string;
  /**
   * Shown with two decimals: 12340 becomes "12.34km". A value that is no valid amount shows the
   * placeholder of `formatRouteLength`.
   */
  lengthMetres: number;
  onTap?: (() => void) | undefined;
}

/** The name and the length at the end of a route's line. */
export function RouteLabel({ title, lengthMetres, onTap }: RouteLabelProps) {
  // Without a handler the label is a plain `div`, so it takes no keyboard focus and is not
  // announced as a button.
  const Box = onTap ? 'button' : 'div';
  return (
    <Box className={styles.label} onClick={onTap}>
      <span className={styles.title}>
        <Flag size={14} aria-hidden />
        <span>{title}</span>
      </span>
      <span className={styles.length}>{`全程${formatRouteLength(lengthMetres, 2)}`}</span>
    </Box>
  );
}

export function TrackEnd({ kind }: { kind: 'start' | 'end' }) {
  return kind === 'start' ? (
    <div className={styles.start}>起</div>
  ) : (
    <div className={styles.end}>终</div>
  );
}
