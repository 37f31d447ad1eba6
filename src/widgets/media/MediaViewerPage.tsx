/*
 * Hosts the full-screen viewer. React draws the controls and the status, while a MediaStage,
 * created in an effect, fills the container element with the swipeable items. The stage reports
 * back through hooks, which copy the index, the picture's status and the sliding flag into state.
 * Closing goes the other way: the page asks the stage to close, and the stage's final hook pops
 * the page.
 */
import { useEffect, useRef, useState } from 'react';
import { navigation } from '#/navigation/navigator';
import { useBackGuard, useClosePage } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import { sharedPlayer } from '#/platform/player/sharedPlayer';
import closeUrl from '../assets/ic_close_white.svg';
import { IconButton } from '../controls/IconButton';
import { MediaStage, type PictureStatus } from './MediaStage';
import { MediaStatus } from './MediaStatus';
import styles from './mediaViewer.module.css';
import type { MediaViewerArgs } from './openMediaViewer';
import { askToSaveMedia } from './saveMedia';
import { ViewerVideo } from './ViewerVideo';

export default function MediaViewerPage({ args }: PageProps<MediaViewerArgs>) {
  const { items } = args;
  const container = useRef<HTMLDivElement>(null);
  const stage = useRef<MediaStage>(null);
  const [index, setIndex] = useState(args.index);
  // Starts as shown, so that no loading view flashes up before the stage has reported anything.
  const [pictureStatus, setPictureStatus] = useState<PictureStatus>('shown');
  // Starts as true and turns false when the stage reports the start of the opening animation.
  const [isSliding, setSliding] = useState(true);
  const item = items[index];
  const isVideo = item?.type === 'video';

  useEffect(() => {
    let isMounted = true;
    // Strict mode mounts a page twice, but the viewer must open once.
    queueMicrotask(() => {
      if (!isMounted || !container.current) return;
      // A plain variable, because the hooks are created once per effect and would keep seeing the
      // index state of that render.
      let current = args.items[args.index];
      const opened = new MediaStage(container.current, args, {
        onIndexChange: (changed) => {
          current = args.items[changed];
          setIndex(changed);
        },
        onPictureStatus: setPictureStatus,
        onSliding: setSliding,
        onTap: () => {
          if (current?.type === 'video') sharedPlayer.toggle();
          else opened.close();
        },
        onLongPress: () => current && askToSaveMedia(current),
        onClosed: () => isMounted && navigation.popPagesWithResult(),
      });
      stage.current = opened;
    });
    return () => {
      // Must come before the disposal: destroying the stage calls onClosed, which would otherwise
      // pop another page after this one is gone.
      isMounted = false;
      stage.current?.dispose();
    };
  }, [args]);

  const closePage = useClosePage();
  // The user may go back before the picture begins to open.
  const close = () => (stage.current ? stage.current.close() : closePage());
  useBackGuard(close);

  return (
    <div className={styles.viewer} data-sliding={isSliding || undefined}>
      <div ref={container} className={styles.stage} />
      {isVideo && <ViewerVideo key={index} item={item} />}
      {!isVideo && (
        <MediaStatus status={pictureStatus} onRetry={() => stage.current?.reloadPicture()} />
      )}
      <div className={styles.top}>
        <IconButton src={closeUrl} name="关闭" onClick={close} />
        {!isVideo && (
          <span className={styles.counter}>
            {index + 1}/{items.length}
          </span>
        )}
      </div>
    </div>
  );
}
