import { useState } from 'react';
import { TogetherPlayViewModel } from '#/together/recording/recorder/TogetherPlayViewModel';
import { ActivityRepository } from '#/together/recording/store/ActivityRepository';
import { createActivityRecord } from '#/together/recording/store/localActivity';
import { Dashboard, GpsSignalIndicator } from '#/together/recording/tab/Dashboard';
import { Countdown, RecordingControls } from '#/together/recording/tab/RecordingControls';
import { WorkoutNotices } from '#/together/recording/tab/WorkoutNotices';
import { TeamInviteButton } from '#/together/team/shared/TeamInviteButton';
import { PillButton } from '#/widgets/controls/PillButton';
import styles from './gallery.module.css';

const beganAt = new Date(2026, 4, 2, 7, 30);

/** Shows the given figures without recording. */
function showWorkout(figures: Partial<ReturnType<typeof createActivityRecord>> = {}) {
  const play = new TogetherPlayViewModel(new ActivityRepository('gallery'));
  play.currentActivity.setValue({ ...createActivityRecord('gallery', beganAt), ...figures });
  play.status.setValue('ongoing');
  return play;
}

function Controls() {
  const [play] = useState(showWorkout);
  return (
    <>
      <PillButton
        size="small"
        tone="plain"
        onClick={() => {
          play.status.setValue(play.status.getValue() === 'ongoing' ? 'suspend' : 'ongoing');
        }}
      >
        暂停或继续
      </PillButton>
      <div className={styles.lowEdge}>
        <RecordingControls play={play} />
      </div>
    </>
  );
}

function Figures(figures: Parameters<typeof showWorkout>[0]) {
  const [play] = useState(() => showWorkout(figures));
  return (
    <div className={styles.wide}>
      <Dashboard play={play} />
    </div>
  );
}

function Notices() {
  const [play] = useState(() => {
    const workout = showWorkout();
    workout.gap.setValue({
      from: beganAt,
      until: new Date(beganAt.getTime() + 125_000),
      isCounted: true,
    });
    return workout;
  });
  return (
    <>
      <WorkoutNotices play={play} isSharing={false} />
      <PillButton size="small" tone="plain" onClick={() => play.isStoreFailing.setValue(true)}>
        存不进手机
      </PillButton>
    </>
  );
}

function Start() {
  const [isCounting, setCounting] = useState(false);
  if (isCounting) return <Countdown onEnd={() => setCounting(false)} />;
  return (
    <PillButton size="small" onClick={() => setCounting(true)}>
      GO!
    </PillButton>
  );
}

export const examples = {
  'Dashboard, of the first steps': <Figures totalDistanceMeter={42.5} totalStepCount={61} />,
  'Dashboard, of a long day': (
    <Figures
      totalDistanceMeter={142_195}
      totalStepCount={158_214}
      duration={35_112_000}
      activeCalories={3_120_000}
    />
  ),
  GpsSignalIndicator: <GpsSignalIndicator />,
  TeamInviteButton: <TeamInviteButton />,
  RecordingControls: <Controls />,
  WorkoutNotices: <Notices />,
  Countdown: <Start />,
};
