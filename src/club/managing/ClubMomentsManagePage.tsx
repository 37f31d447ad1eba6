/*
 * Shows a club's photos in three columns and lets its staff upload more or, in editing mode, tick
 * and delete them. One view model made from the club id holds the list, the editing mode and the
 * selected ids; the page reads it for the footer and the upload panel, while each tile picks out
 * the two flags it draws. The footer with the delete button exists only while editing. The upload
 * panel gives way once the view state is failed.
 */
import { Trash2 } from 'lucide-react';
import type { PageProps } from '#/navigation/routeDef';
import type { ObjectInfo } from '#/proto/gen/peltra/common_pb';
import { Checkbox } from '#/widgets/controls/Checkbox';
import { Page } from '#/widgets/controls/Page';
import { PillButton } from '#/widgets/controls/PillButton';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { useUnsavedGuard } from '#/widgets/dialog/useUnsavedGuard';
import type { RowProps } from '#/widgets/list/ItemList';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { AlbumPhotosSkeleton, AlbumPhotoTile } from '#/widgets/media/AlbumPhotoTile';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { Skeleton } from '#/widgets/stateViews/Skeleton';
import { usePageViewModel, useViewModelValue } from '#/widgets/viewModel/hooks';
import type { ClubNameArgs } from '../routes';
import { AddPanel } from '../shared/managed/AddPanel';
import { ManagedListHeading } from '../shared/managed/ManagedListHeading';
import { ClubMomentsManageViewModel } from './ClubMomentsManageViewModel';
import styles from './clubMomentsManage.module.css';

/** Adds and deletes photos of a club. */
export default function ClubMomentsManagePage({
  args: { clubID, clubName },
}: PageProps<ClubNameArgs>) {
  const model = usePageViewModel(() => new ClubMomentsManageViewModel(clubID));
  // The busy wrapper gives the panel its handler, and its flag goes on to the unsaved guard below,
  // next to the model's own submitting flag.
  const [uploadPhotos, isUploading] = useBusyAction(model.uploadPhotos);
  useUnsavedGuard(isUploading, model.isSubmitting);
  // Drives both the label and the disabled state: with 3 ticked photos the button ends in " 3",
  // with none it shows no number and can't be pressed.
  const selectedCount = model.selectedIds.size;
  return (
    <Page
      title={`品牌瞬间·${clubName}`}
      className={styles.page}
      footer={
        model.isEditing && (
          <div className={styles.footer}>
            <PillButton
              size="medium"
              tone="dark"
              disabled={selectedCount === 0}
              onClick={model.deleteSelected}
            >
              <Trash2 size={20} aria-hidden />
              删除{selectedCount > 0 && ` ${selectedCount}`}
            </PillButton>
          </div>
        )
      }
    >
      {model.viewState.state !== 'failed' && (
        <AddPanel tip="Tips：上传品牌瞬间，丰富品牌信息～" action="点击上传" onAdd={uploadPhotos} />
      )}
      <ManagedListHeading title="已上传的内容" model={model} />
      <PagedItemList
        className={styles.photos}
        model={model}
        row={ManagedPhoto}
        getKey={getPhotoId}
        columns={3}
        gap={12}
        loading={
          <Skeleton className={styles.photos}>
            <AlbumPhotosSkeleton />
          </Skeleton>
        }
        empty={<EmptyStateView title="还没上传品牌瞬间" message="快去上传吧~" />}
      />
    </Page>
  );
}

/**
 * The same id serves as list key, selection entry and deletion request, so a tick stays with its
 * photo when others are removed.
 */
const getPhotoId = ({ id }: ObjectInfo) => id;

/**
 * While editing, the tile is inert, so a tap can't reach the photo behind it. The checkbox must
 * stay outside that inert element to remain usable. Its name counts from one: index 0 is announced
 * as photo 1.
 */
function ManagedPhoto(photo: RowProps<ObjectInfo, ClubMomentsManageViewModel>) {
  const { item, index, model } = photo;
  const isEditing = useViewModelValue(model, ({ isEditing }) => isEditing);
  // Reads a boolean and not the set itself. Each toggle replaces the whole set, but this value
  // differs only for the photo that was toggled.
  const isSelected = useViewModelValue(model, ({ selectedIds }) => selectedIds.has(item.id));
  return (
    <div className={styles.photo}>
      <div inert={isEditing}>
        <AlbumPhotoTile {...photo} />
      </div>
      {isEditing && (
        <Checkbox
          name={`选择第${index + 1}张照片`}
          checked={isSelected}
          onChange={() => model.toggleSelected(item.id)}
        />
      )}
    </div>
  );
}
