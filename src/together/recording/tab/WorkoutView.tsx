/*
 * Lays out the screen of a workout by its status. During 'readying' there is only the countdown,
 * whose end begins the workout through the play model. In every other status the weather, figures,
 * notices and controls are shown, and they read from the same play or map model. The view keeps no
 * state of its own: it renders again when one of the watched values changes.
 */
import { FindNotice } from '#/together/finds/shared/FindNotice';
import { usedRoute } from '#/together/route/shared/routeChoice';
import { currentTeam } from '#/together/team/shared/currentTeam';
import { TeamInviteButton } from '#/together/team/shared/TeamInviteButton';
import { useValue } from '#/widgets/viewModel/hooks';
import { Dashboard, GpsSignalIndicator } from './Dashboard';
import { Countdown, RecordingControls } from './RecordingControls';
import { SideControls } from './SideControls';
import type { TogetherMapModel } from './TogetherMapModel';
import { WeatherBackdrop } from './WeatherBackdrop';
import { WorkoutNotices } from './WorkoutNotices';
import styles from './workoutView.module.css';

/** Everything over the map during a workout, from the countdown on. */
export function WorkoutView({ model }: { model: TogetherMapModel }) {
  const { play } = model;
  const team = useValue(currentTeam);
  const route = useValue(usedRoute);
  const status = useValue(play.status);
  const isSharing = useValue(model.live.isSharing);
  // This return has to stay below the useValue calls, because React needs the same hooks in the
  // same order in each render.
  if (status === 'readying') {
    return <Countdown onEnd={() => play.beginWorkoutAfterCountdown()} />;
  }
  return (
    <>
      <WeatherBackdrop play={play} />
      <div className={styles.top}>
        <div className={styles.signal}>
          <strong role="status">{status === 'suspend' && '已暂停'}</strong>
          {team ? <TeamInviteButton routeId={route?.id} /> : <GpsSignalIndicator />}
        </div>
        <Dashboard play={play} />
        <WorkoutNotices play={play} isSharing={isSharing} />
        <div className={styles.find}>
          <FindNotice items={model.items} />
        </div>
      </div>
      <SideControls model={model} />
      <RecordingControls play={play} />
    </>
  );
}
