/*
 * Lets the user share a finished workout as a picture or as a video of the growing track. The view
 * model owns the files and the chosen kind, and the preview mounts whatever has to be made next:
 * first the hidden map for the picture, then the canvas for the recording. Each of these starts
 * its work in an effect and disappears once the model has the path of the result. The video needs
 * the poster that the picture leaves in the model, so the picture comes first even when the video
 * tab is selected.
 */
import { useEffect, useRef } from 'react';
import { useClosePage, usePageInSight } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import { GeoPoint } from '#/platform/location/geoPoint';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { TextTabBar } from '#/widgets/controls/TextTabBar';
import { AppMapView } from '#/widgets/map/AppMapView';
import { useMapViewController } from '#/widgets/map/useMap';
import { VideoTile } from '#/widgets/media/VideoTile';
import { ShareWays } from '#/widgets/poster/ShareWays';
import { LoadingView } from '#/widgets/stateViews/LoadingView';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import type { ActivityShareArgs } from '../routes';
import { ActivityShareViewModel, type ShareMediaKind } from './ActivityShareViewModel';
import styles from './activitySharePage.module.css';
import { posterSize } from './drawWorkoutPoster';

/**
 * Turns the 450 × 800 poster into a canvas of 720 × 1280. The drawing code derives its scale from
 * the canvas width, so nothing else depends on this number.
 */
const videoScale = 1.6;

export default function ActivitySharePage({ args }: PageProps<ActivityShareArgs | undefined>) {
  return args ? <WorkoutToShare workout={args} /> : <NothingToShare />;
}

/** Closes the page after a reload. The page of the workout is beneath. */
function NothingToShare() {
  const closePage = useClosePage();
  // The ref lets the effect run on mount alone, even if a later render brings another function.
  const close = useRef(closePage);
  useEffect(() => {
    void close.current();
  }, []);
  return <main className={styles.page} />;
}

const tabs: { kind: ShareMediaKind; name: string }[] = [
  { kind: 'photo', name: '图片分享' },
  { kind: 'video', name: '轨迹视频' },
];

function WorkoutToShare({ workout }: { workout: ActivityShareArgs }) {
  const model = usePageViewModel(() => new ActivityShareViewModel(workout));
  // After a failed recording the model withdraws the video and selects the photo in one step, so
  // the selected kind is still among the shown tabs.
  const shownTabs = tabs.filter(({ kind }) => kind === 'photo' || model.canHaveVideo);
  return (
    <main className={styles.page}>
      <PageAppBar
        title={
          <TextTabBar
            className={styles.tabs}
            items={shownTabs}
            selectedIndex={shownTabs.findIndex(({ kind }) => kind === model.kind)}
            onSelect={(index) => model.setShareMediaKind(shownTabs[index]?.kind ?? 'photo')}
          />
        }
      />
      <div className={styles.stage}>
        <div className={styles.preview}>
          <Preview model={model} />
        </div>
      </div>
      <div className={styles.actions}>
        <ShareWays
          saveText="保存本地"
          isOnInk
          onChoose={(way) => (way === 'album' ? model.save() : model.share(way))}
        />
      </div>
    </main>
  );
}

function Preview({ model }: { model: ActivityShareViewModel }) {
  const { kind, imagePath, videoPath } = model;
  // Checked before the kind, because recording returns at once while the model has no poster.
  if (!imagePath) return <PosterInTheMaking model={model} />;
  if (kind === 'photo') return <img src={imagePath} alt="运动成绩" />;
  // A change to the photo tab unmounts the canvas and thereby cancels a running recording. Coming
  // back starts a new one.
  if (!videoPath) return <ReplayInTheMaking model={model} />;
  return <VideoTile src={videoPath} poster={imagePath} width="100%" height="100%" />;
}

/** Draws the map invisibly in the size of the poster, until its picture is taken. */
function PosterInTheMaking({ model }: { model: ActivityShareViewModel }) {
  // Without a track there is no start and no map is mounted. The effect still runs, since the
  // poster can be drawn without a map.
  const [start] = model.workout.way.flat();
  const map = useMapViewController(
    start && { target: new GeoPoint(start.latitude, start.longitude) },
  );
  useEffect(() => {
    void model.drawPhoto(map);
  }, [model, map]);
  return (
    <>
      {start && (
        <div className={styles.map} style={posterSize} aria-hidden>
          <AppMapView controller={map} />
        </div>
      )}
      <LoadingView />
    </>
  );
}

/** Shows the video during the recording. Starts over if the page was hidden meanwhile. */
function ReplayInTheMaking({ model }: { model: ActivityShareViewModel }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const isInSight = usePageInSight();
  // A hidden page aborts the recording through the cleanup, and the model then stores no video.
  // When the page is visible again, the effect runs with a new signal, as an aborted one can't be
  // reused.
  useEffect(() => {
    if (!isInSight || !canvas.current) return;
    const leaving = new AbortController();
    void model.recordReplay(canvas.current, leaving.signal);
    return () => leaving.abort();
  }, [model, isInSight]);
  return (
    <canvas
      ref={canvas}
      width={videoScale * posterSize.width}
      height={videoScale * posterSize.height}
      role="img"
      aria-label="正在录制轨迹视频"
    />
  );
}
