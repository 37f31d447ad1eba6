/*
 * Draws one route as a card with its cover, figures, labels and distance from the person. The card
 * subscribes to the shared `usedRoute`, so its highlight changes without a reload of the list. The
 * small components below leave out or cap what the data can't fill sensibly.
 */
import { ChevronRight, MapPin, Star } from 'lucide-react';
import { distanceKm } from '#/platform/location/distance';
import { AppImage } from '#/widgets/image/AppImage';
import { useCurrentLocation } from '#/widgets/location/useCurrentLocation';
import { AvatarStack } from '#/widgets/people/AvatarStack';
import { useValue } from '#/widgets/viewModel/hooks';
import type { RouteCardItem } from '../RouteCardItem';
import { usedRoute } from '../routeChoice';
import { formatClimb, formatRouteLength, formatRouteTime, maxStars } from '../routeFigures';
import styles from './routeCard.module.css';

interface RouteCardProps {
  route: RouteCardItem;
  onTap: () => void;
}

/** A route in a list. The used route is highlighted. */
export function RouteCard({ route, onTap }: RouteCardProps) {
  const { title, coverUrl, difficulty, lengthMetres, totalSeconds, climbMetres, categories } =
    route;
  const isUsed = useValue(usedRoute)?.id === route.id;
  // Flattens the labels of all categories into one row: categories with the labels A, B and C, D
  // give "A | B | C | D".
  const labels = categories.flatMap((category) => category.labels.map(({ text }) => text));
  // Being in use wins over recent use. When neither applies, the value is falsy and the foot shows
  // the maintainers instead.
  const mark = isUsed ? '使用中' : route.isRecentlyUsed && '上次跑过';
  return (
    <article className={styles.card} data-used={isUsed || undefined}>
      <AppImage className={styles.cover} src={coverUrl} width={112} height={112} />
      <div className={styles.words}>
        <div className={styles.head}>
          <h3 className={styles.title}>
            <button type="button" className={styles.open} onClick={onTap}>
              {title}
            </button>
          </h3>
          {difficulty > 0 && <Difficulty stars={difficulty} />}
        </div>
        <ul className={styles.figures}>
          <li>长度{formatRouteLength(lengthMetres)}</li>
          <li>用时{formatRouteTime(totalSeconds)}</li>
          {climbMetres > 0 && <li>爬升{formatClimb(climbMetres, 'card')}</li>}
        </ul>
        <p className={styles.labels}>{labels.join(' | ')}</p>
        <Distance route={route} />
      </div>
      <div className={styles.foot}>
        {mark ? <span className={styles.mark}>{mark}</span> : <Maintainers route={route} />}
        <ChevronRight className={styles.arrow} size={16} aria-hidden />
      </div>
    </article>
  );
}

/**
 * Draws at most `maxStars` icons, however high the difficulty is. The role and label make a screen
 * reader announce them as one picture rather than star by star.
 */
function Difficulty({ stars }: { stars: number }) {
  return (
    <span className={styles.stars} role="img" aria-label={`难度${stars}星`}>
      {Array.from({ length: Math.min(stars, maxStars) }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: all are alike
        <Star key={index} size={10} fill="currentColor" />
      ))}
    </span>
  );
}

/** Renders nothing while the distance isn't known. */
function Distance({ route: { start } }: { route: RouteCardItem }) {
  const person = useCurrentLocation();
  // Zero stands for an unknown distance, so a person exactly at the start sees no distance either.
  const kilometres = person && start ? distanceKm(person, start) : 0;
  if (kilometres === 0) return null;
  return (
    <p className={styles.distance}>
      <MapPin size={14} aria-hidden />
      距你 {formatRouteLength(kilometres * 1000, 2)}
    </p>
  );
}

function Maintainers({ route }: { route: RouteCardItem }) {
  const { avatarUrls, maintainerCount, userCount } = route;
  return (
    <span className={styles.people}>
      <AvatarStack urls={avatarUrls} size={16} overlap={4} />
      <span>
        {maintainerCount}人维护了路线, 被{userCount}人使用
      </span>
    </span>
  );
}
