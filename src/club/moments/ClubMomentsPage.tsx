/*
 * Shows a club's photos as a grid of three columns, with a skeleton while loading and a hint when
 * there are none. ClubAlbumViewModel supplies the photos, and PagedItemList draws them with the
 * photo id as key.
 */
import type { PageProps } from '#/navigation/routeDef';
import { Page } from '#/widgets/controls/Page';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { AlbumPhotosSkeleton, AlbumPhotoTile } from '#/widgets/media/AlbumPhotoTile';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { Skeleton } from '#/widgets/stateViews/Skeleton';
import { usePageViewModel, useRefreshAfterChange } from '#/widgets/viewModel/hooks';
import type { ClubIdArgs } from '../routes';
import { ClubAlbumViewModel } from '../shared/album/ClubAlbumViewModel';
import styles from './clubMoments.module.css';

/** The public photo album of a club. */
export default function ClubMomentsPage({ args: { clubID } }: PageProps<ClubIdArgs>) {
  const model = usePageViewModel(() => new ClubAlbumViewModel(clubID));
  // Changes told under 'club' reload the album, so an open page does not keep showing old photos.
  useRefreshAfterChange('club', model.refresh);
  // Skeleton and list share one class, so a change to its styles affects both.
  return (
    <Page title="品牌瞬间" className={styles.page}>
      <PagedItemList
        className={styles.photos}
        model={model}
        row={AlbumPhotoTile}
        getKey={({ id }) => id}
        columns={3}
        gap={12}
        loading={
          <Skeleton className={styles.photos}>
            <AlbumPhotosSkeleton />
          </Skeleton>
        }
        empty={<EmptyStateView title="还没有品牌瞬间" message="俱乐部上传的照片会出现在这里" />}
      />
    </Page>
  );
}
