import { create, type MessageInitShape } from '@bufbuild/protobuf';
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { useEffect, useRef, useState } from 'react';
import { Workouts } from '#/profile/home/feeds';
import { WorkoutRecordRow } from '#/profile/home/recordRows';
import { UserBaseProfileSchema } from '#/proto/gen/peltra/person_pb';
import { PetActivitySummarySchema } from '#/proto/gen/pet_pb';
import { ActivitySchema, type ActivitySummarySchema } from '#/proto/gen/together_pb';
import { ValueNotifier } from '#/services/notifier';
import { ActivityDetailPanel } from '#/together/recording/detail/ActivityDetailPanel';
import { drawWorkoutPoster, posterSize } from '#/together/recording/share/drawWorkoutPoster';
import { preparePoster } from '#/together/recording/share/preparePoster';
import { WorkoutCard } from '#/together/recording/shared/WorkoutCard';
import { useMapViewController } from '#/widgets/map/useMap';
import styles from './gallery.module.css';
import { pictures } from './samples';

type Summary = MessageInitShape<typeof ActivitySummarySchema>;

const walk: Summary = {
  totalDistanceMeters: 13_904,
  accumulatedTotalDistanceMeters: 1_055_720,
  duration: { seconds: 6506n },
  totalStepCount: 19_862,
  totalWorkKilojoules: 648_000,
  activityMapImage: { url: `${location.origin}/pictures/track/AaHSPMZKjMtSzddnWwMzHz.svg` },
};

function finish(summary: Summary, nickname: string) {
  const startTime = timestampFromDate(new Date(2026, 4, 2, 7, 30));
  return {
    activity: create(ActivitySchema, { startTime, summary }),
    pets: create(PetActivitySummarySchema, { vitalityGained: 2, encounteredPetCount: 3 }),
    way: [],
    metPets: [],
    walker: create(UserBaseProfileSchema, { nickname, avatarUrl: pictures.face }),
  };
}

const long = finish(walk, '林小满');
const ride = finish({ ...walk, totalStepCount: 0 }, '名字特别特别长的一位徒步爱好者');
const none = finish({}, '');
const unsent = { workout: long.activity, isUnsent: true };
const all = new ValueNotifier(1);
const half = new ValueNotifier(0.5);

/** The poster that friends get, from a phone that has drawn no map. */
function Poster({ workout, share }: { workout: typeof long; share?: number }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const map = useMapViewController();
  const [width] = useState(posterSize.width * 2);
  useEffect(() => {
    void preparePoster(workout, map).then((poster) => {
      const context = canvas.current?.getContext('2d');
      if (context) drawWorkoutPoster(context, poster, share);
    });
  }, [workout, map, share]);
  return (
    <canvas ref={canvas} width={width} height={posterSize.height * 2} className={styles.poster} />
  );
}

/** With space above, because the picture extends over the panel's edge. */
const Panel = (props: Parameters<typeof ActivityDetailPanel>[0]) => (
  <div className={styles.inPanel}>
    <ActivityDetailPanel {...props} />
  </div>
);

export const examples = {
  WorkoutCard: <WorkoutCard workout={long.activity} />,
  'WorkoutCard, without a map or a step': <WorkoutCard workout={none.activity} />,
  'WorkoutRecordRow, on this phone only': (
    <div className={styles.wide}>
      <WorkoutRecordRow item={unsent} index={0} model={new Workouts('gallery', true)} />
    </div>
  ),
  ActivityDetailPanel: <Panel workout={long} share={all} />,
  'ActivityDetailPanel of a ride, half-way through its replay': (
    <Panel workout={ride} share={half} />
  ),
  'ActivityDetailPanel, with nothing in it': <Panel workout={none} share={all} />,
  drawWorkoutPoster: <Poster workout={long} />,
  'drawWorkoutPoster, with a long name and no steps': <Poster workout={ride} />,
};
