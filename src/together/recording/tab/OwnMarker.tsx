/*
 * Draws the user's marker from two sources. Position and status come through React state, while
 * the heading bypasses it: an effect writes the angle straight to the cone's element, so turning
 * renders nothing.
 */
import { useEffect, useRef } from 'react';
import { headingStream } from '#/platform/location/heading';
import { isEmptyTrackPoint } from '#/platform/location/trackPoint';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { MapMarker } from '#/widgets/map/AppMapView';
import { Avatar } from '#/widgets/people/Avatar';
import { useValue } from '#/widgets/viewModel/hooks';
import type { TogetherPlayViewModel } from '../recorder/TogetherPlayViewModel';
import { speedLabel } from '../shared/workoutTexts';
import styles from './ownMarker.module.css';
import { turnShortestWay } from './turnShortestWay';

/** The marker of the user. Hidden until the position is known. */
export function OwnMarker({ play }: { play: TogetherPlayViewModel }) {
  const position = useValue(play.position);
  const status = useValue(play.status);
  // Must stay below the hooks, which have to run in every render. Returning null also unmounts the
  // cone and so ends its listening.
  if (isEmptyTrackPoint(position)) return null;
  return (
    <MapMarker position={position} anchor="center">
      <div className={styles.person} role="img" aria-label="我的位置">
        <HeadingCone />
        <Avatar
          className={styles.face}
          url={getService(UserProfileStore).getCurrentUserProfile()?.avatarUrl}
          size={42}
        />
        {status === 'ongoing' && <span className={styles.speed}>{speedLabel(position.speed)}</span>}
      </div>
    </MapMarker>
  );
}

/** Throttle: the compass reports many times a second. */
const turnEveryMs = 400;

/** The direction of the phone, if it has a compass. */
function HeadingCone() {
  const cone = useRef<HTMLDivElement>(null);
  useEffect(() => {
    let angle = 0;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const turn = () => {
      timer = undefined;
      // Reads the newest heading when the timer fires, not the one that started it, and turns on
      // from the angle already shown.
      angle = turnShortestWay(angle, headingStream.latestValue ?? 0);
      if (!cone.current) return;
      cone.current.style.transform = `rotate(${angle}deg)`;
      cone.current.hidden = false;
    };
    const stop = headingStream.listen(() => {
      // A running timer isn't restarted: reports at 0, 100 and 390 ms give one turn at 400 ms.
      timer ??= setTimeout(turn, turnEveryMs);
    });
    return () => {
      stop();
      clearTimeout(timer);
    };
  }, []);
  // Stays hidden until the first turn. Later renders pass the same prop, so React doesn't hide it
  // again.
  return <div ref={cone} className={styles.cone} hidden />;
}
