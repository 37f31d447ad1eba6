/*
 * Lists the route's own track first and then the recorded tracks from the model's paged list, with
 * a button above them to upload a track file. The route's own card is built from the record, so it
 * is there even while the other tracks load or after they fail. Each card opens its track on a
 * separate page. The rows at the end load the next page or repeat a failed load.
 */
import { Upload } from 'lucide-react';
import type { ListActivitiesByRouteResponse_Item } from '#/proto/gen/together_pb';
import { PillButton } from '#/widgets/controls/PillButton';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { LoadMoreRow } from '#/widgets/list/LoadMoreRow';
import { TrackCard } from '../shared/TrackCard';
import { decodeTrack } from '../shared/track';
import { addTrackFile } from '../track/addTrackFile';
import { openRoutePolylinePage } from '../track/openRoutePolylinePage';
import type { RouteDetailModel, RouteRecord } from './RouteDetailModel';
import styles from './routeBody.module.css';

/**
 * Stands in for a page when the list itself has failed, so that LoadMoreRow can offer a retry in
 * that case as well.
 */
const failedPage = { loadFailed: true, loadingMore: false };

interface RouteTracksProps {
  record: RouteRecord;
  model: RouteDetailModel;
}

/** The route's own track, and the tracks that other people have recorded. */
export function RouteTracks({ record, model }: RouteTracksProps) {
  const { route, track, creator } = record;
  const { routeId, walks } = model;
  // loadNextPage and reloadViewState are called apart from `walks` here, so they must not rely on
  // being called as its methods.
  const { viewState, hasMore, loadNextPage, reloadViewState } = walks;
  // The first label of the first category, or undefined if either is missing. The cards of
  // recorded tracks show this label too, as it is taken from the route and not from the walk.
  const label = route.categories[0]?.labels[0]?.text;

  const [addTrack, isAdding] = useBusyAction(async () => {
    // The list is refreshed only if addTrackFile reports success, so a cancelled upload leaves it
    // alone.
    if (await addTrackFile(routeId)) await walks.refreshAfterUpload();
  });

  return (
    <>
      <button type="button" className={styles.addTrack} aria-busy={isAdding} onClick={addTrack}>
        <Upload size={18} aria-hidden />
        上传你的轨迹文件（KML）
      </button>
      <TrackCard
        picture={route.trackImageUrl}
        label={label}
        title={route.title}
        metres={route.totalMileageMeter}
        time={route.totalTime}
        climbMetres={route.totalClimbMeter}
        difficulty={route.difficulty}
        creator={creator}
      >
        <OpenTrackButton onClick={() => openRoutePolylinePage(track, { routeId })} />
      </TrackCard>
      {viewState.data?.items.map((walk) => (
        <WalkCard key={walk.activity?.id} walk={walk} routeId={routeId} label={label} />
      ))}
      {viewState.data && hasMore && <LoadMoreRow page={viewState.data} onLoad={loadNextPage} />}
      {viewState.state === 'failed' && (
        <LoadMoreRow page={failedPage} onLoad={() => reloadViewState()} />
      )}
    </>
  );
}

interface WalkCardProps {
  walk: ListActivitiesByRouteResponse_Item;
  routeId: string;
  label: string | undefined;
}

/**
 * The activity and its summary may be missing. The card then gets 0 for distance and climb, and no
 * picture or time. The track is decoded in the click handler and not while rendering, so a long
 * list doesn't pay for tracks that nobody opens.
 */
function WalkCard({ walk, routeId, label }: WalkCardProps) {
  const { activity, creator, title, trackJson } = walk;
  const summary = activity?.summary;
  return (
    <TrackCard
      picture={summary?.activityMapImage?.url}
      label={label}
      title={title}
      metres={summary?.totalDistanceMeters ?? 0}
      time={summary?.duration}
      climbMetres={summary?.totalClimbMeters ?? 0}
      creator={creator}
    >
      <OpenTrackButton
        onClick={() =>
          openRoutePolylinePage(decodeTrack(trackJson), { routeId, activityId: activity?.id })
        }
      />
    </TrackCard>
  );
}

const OpenTrackButton = ({ onClick }: { onClick: () => void }) => (
  <PillButton size="small" tone="dark" onClick={onClick}>
    查看轨迹
  </PillButton>
);
