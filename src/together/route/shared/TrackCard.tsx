/*
 * Draws a card for a track: picture, title, figures, difficulty and creator, with the caller's
 * controls in the footer. Values that are missing or zero are left out, so a sparse track gives a
 * shorter card without placeholders. The component has no state; everything comes from its props.
 */
import type { Duration } from '@bufbuild/protobuf/wkt';
import { Star } from 'lucide-react';
import type { ReactNode } from 'react';
import { AppImage } from '#/widgets/image/AppImage';
import { Avatar } from '#/widgets/people/Avatar';
import { formatClimb, formatRouteLength, formatRouteTime, maxStars } from './routeFigures';
import styles from './trackCard.module.css';

export interface TrackCardProps {
  picture: string | undefined;
  /**
   * Drawn with the picture. Nothing is drawn for an empty one.
   */
  label?: string | undefined;
  title: string;
  metres: number;
  /**
   * The seconds of a protobuf `Duration` are a bigint, hence the comparison with `0n`.
   */
  time: Duration | undefined;
  climbMetres: number;
  /** In stars. 0 for no rating. */
  difficulty?: number;
  /**
   * If undefined, the footer keeps its avatar, without a picture, and shows no name.
   */
  creator: { nickname: string; avatarUrl: string } | undefined;
  /** The controls at the end of the card. */
  children: ReactNode;
}

/** A track with its figures: a route's own track, or a recorded one. */
export function TrackCard({
  picture,
  label,
  title,
  metres,
  time,
  climbMetres,
  difficulty = 0,
  creator,
  children,
}: TrackCardProps) {
  // An entry without a value becomes false or undefined, and the filter keeps the strings. With
  // 5000 metres, no time and a climb of 0, only the length remains. Each text starts with a
  // different word, so the texts can serve as keys.
  const figures = [
    metres > 0 && `长度${formatRouteLength(metres)}`,
    time && time.seconds > 0n && `用时${formatRouteTime(time.seconds)}`,
    climbMetres > 0 && `爬升${formatClimb(climbMetres, 'track')}`,
  ].filter((figure) => typeof figure === 'string');
  // The stars count from index 0, so a difficulty of 3 fills those at 0, 1 and 2. For screen
  // readers they form one image with the rating as its label.
  return (
    <article className={styles.track}>
      <div className={styles.summary}>
        <span className={styles.picture}>
          <AppImage src={picture} width={88} height={88} radius={4} />
          {label && <span className={styles.label}>{label}</span>}
        </span>
        <div className={styles.words}>
          <h3 className={styles.title}>{title}</h3>
          <p className={styles.figures}>
            {figures.map((figure) => (
              <span key={figure}>{figure}</span>
            ))}
          </p>
          {difficulty > 0 && (
            <p className={styles.difficulty} role="img" aria-label={`难易程度${difficulty}星`}>
              难易程度
              {Array.from({ length: maxStars }, (_, index) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: all are alike
                <Star key={index} size={10} data-filled={index < difficulty} />
              ))}
            </p>
          )}
        </div>
      </div>
      <footer className={styles.foot}>
        <Avatar url={creator?.avatarUrl} size={20} />
        <span className={styles.creator}>{creator?.nickname && `${creator.nickname}创建`}</span>
        {children}
      </footer>
    </article>
  );
}
