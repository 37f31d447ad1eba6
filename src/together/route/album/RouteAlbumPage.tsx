/*
 * Draws a route's photos as a paged grid, with a footer button that starts an upload. The view
 * model owns the photos and the upload; the page itself keeps only a reference to an empty element
 * above the grid. A tap on the button waits for the model, which answers whether photos were
 * chosen, and then scrolls to that element.
 */
import { ImagePlus } from 'lucide-react';
import { useRef } from 'react';
import type { PageProps } from '#/navigation/routeDef';
import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import { Page } from '#/widgets/controls/Page';
import { PillButton } from '#/widgets/controls/PillButton';
import { useUnsavedGuard } from '#/widgets/dialog/useUnsavedGuard';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { AlbumPhotosSkeleton, AlbumPhotoTile } from '#/widgets/media/AlbumPhotoTile';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { Skeleton } from '#/widgets/stateViews/Skeleton';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import type { RouteAlbumArgs } from '../routes';
import { RouteAlbumViewModel } from './RouteAlbumViewModel';
import styles from './routeAlbum.module.css';

/** Shows the photos of a route and lets the user add some. */
export default function RouteAlbumPage({ args }: PageProps<RouteAlbumArgs>) {
  const model = usePageViewModel(() => new RouteAlbumViewModel(args));
  // isUploading stays true from the start of the upload until the adding to the route has been
  // tried, so it covers both phases.
  useUnsavedGuard(model.isUploading, model.isSubmitting);
  const start = useRef<HTMLDivElement>(null);
  // The scroll waits for the refreshed list and for the retry dialogs. It also happens if some
  // photos couldn't be added.
  async function upload() {
    // New photos are at the top.
    if (await model.uploadPhotos()) start.current?.scrollIntoView({ behavior: 'smooth' });
  }
  return (
    <Page
      title="影集"
      className={styles.page}
      footer={
        <PillButton size="medium" tone="dark" onClick={upload}>
          <ImagePlus size={20} aria-hidden />
          上传图片
        </PillButton>
      }
    >
      <div ref={start} />
      <PagedItemList
        className={styles.photos}
        model={model}
        row={AlbumPhotoTile}
        getKey={getPhotoId}
        columns={3}
        gap={4}
        loading={
          <Skeleton className={styles.photos}>
            <AlbumPhotosSkeleton />
          </Skeleton>
        }
        empty={<EmptyStateView title="还没有照片" message="记录精彩瞬间~" />}
      />
    </Page>
  );
}

/**
 * Photos without an id would share one key, so their url takes its place.
 */
const getPhotoId = ({ id, url }: ObjectInfo) => id || url;
