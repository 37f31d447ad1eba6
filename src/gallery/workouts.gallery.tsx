import { create, type MessageInitShape } from '@bufbuild/protobuf';
import { ActivitySchema, type ActivitySummarySchema } from '#/proto/gen/together_pb';
import { WorkoutCard } from '#/together/recording/shared/WorkoutCard';

const show = (summary: MessageInitShape<typeof ActivitySummarySchema>) => (
  <WorkoutCard workout={create(ActivitySchema, { summary })} />
);

export const examples = {
  WorkoutCard: show({
    totalDistanceMeters: 13_904,
    duration: { seconds: 6506n },
    activityMapImage: { url: `${location.origin}/pictures/track/AaHSPMZKjMtSzddnWwMzHz.svg` },
  }),
  'WorkoutCard, without a map or a step': show({}),
};
