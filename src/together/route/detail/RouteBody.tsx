/*
 * Chooses what the panel shows by the state of the route's record alone: a skeleton, an error with
 * a retry, or the heading, the info card and the tabs. Reports, points and the other parts travel
 * inside the model, so a slow or failed one doesn't hold back the whole body.
 */
import { ErrorStateView } from '#/widgets/stateViews/ErrorStateView';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { ViewStateView } from '#/widgets/viewModel/ViewModelHost';
import type { RouteDetailModel } from './RouteDetailModel';
import { RouteHeading } from './RouteHeading';
import { RouteInfoCard } from './RouteInfoCard';
import { RouteTabs } from './RouteTabs';
import styles from './routeBody.module.css';

/** The content of the panel over the route's map. */
export function RouteBody({ model }: { model: RouteDetailModel }) {
  // The retry below calls the model's load, which reloads its other parts along with the record.
  const { viewState } = model.record;
  return (
    <ViewStateView
      viewState={viewState}
      loading={<BodySkeleton />}
      error={
        <div className={styles.trouble}>
          <ErrorStateView
            failure={{ code: viewState.code, message: viewState.message }}
            onRetry={model.load}
          />
        </div>
      }
    >
      {(record) => (
        <>
          <RouteHeading record={record} />
          <RouteInfoCard route={record.route} model={model} />
          <RouteTabs record={record} model={model} />
          <div className={styles.end} />
        </>
      )}
    </ViewStateView>
  );
}

/**
 * The widths are fixed, because nothing about the route is known yet.
 */
function BodySkeleton() {
  return (
    <Skeleton className={styles.skeleton}>
      <div className={styles.title}>
        <SkeletonText width="60%" />
      </div>
      <div className={styles.creator}>
        <SkeletonText width={120} />
      </div>
      <div className={styles.figures}>
        <SkeletonText width="90%" />
      </div>
      <div className={styles.maintain} />
    </Skeleton>
  );
}
