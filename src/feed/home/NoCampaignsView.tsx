import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';

export interface WayOn {
  text: string;
  take: () => unknown;
}

/** An empty list with a button that leads to other campaigns. */
export const NoCampaignsView = ({ wayOn }: { wayOn: WayOn }) => (
  <EmptyStateView
    title="还没有新的活动~"
    message="发活动，带领大家玩～！"
    buttonText={wayOn.text}
    onAction={wayOn.take}
  />
);
