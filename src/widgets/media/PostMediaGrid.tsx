/*
 * Shows the upload entries of a model as a sortable row of tiles, with an optional tile for adding
 * more. The model owns the list: the grid reads it through a hook, and drags, retries and removals
 * go back as calls on the model. Each tile draws its progress, failure or play badge purely from
 * its entry. The entry's id ties together the React key, the sortable item and the lookup at the
 * end of a drag, so it must be unique and stay the same.
 */
import {
  DndContext,
  type DragEndEvent,
  KeyboardSensor,
  MouseSensor,
  TouchSensor,
  useSensor,
  useSensors,
} from '@dnd-kit/core';
import {
  horizontalListSortingStrategy,
  SortableContext,
  sortableKeyboardCoordinates,
  useSortable,
} from '@dnd-kit/sortable';
import { CSS } from '@dnd-kit/utilities';
import { ImageOff, Plus, RotateCw, X } from 'lucide-react';
import type { ReactNode } from 'react';
import { getMediaDisplaySource, getMediaDisplayThumb } from '#/platform/media/mediaItem';
import { AppImage } from '../image/AppImage';
import { showTextToast } from '../toast/toasts';
import type { MediaUploadEntry, MediaUploadListModel } from '../upload/MediaUploadListModel';
import { useViewModel } from '../viewModel/hooks';
import styles from './mediaTiles.module.css';
import { openMediaViewer } from './openMediaViewer';
import { PlayBadge } from './PlayBadge';

interface PostMediaGridProps {
  model: MediaUploadListModel;
  /** Opens the picker. Without it nothing can be added. */
  onAdd?: (() => void) | undefined;
  /** The text of the add tile, which then comes first. */
  invitation?: ReactNode;
  /**
   * In pixels. It sets both the CSS variable of the grid and the size of the images, so the two
   * agree.
   */
  tileSize?: number;
}

/** The attachments of an editor. A tap opens or retries an item, a long press and drag moves it. */
export function PostMediaGrid({ model, onAdd, invitation, tileSize = 96 }: PostMediaGridProps) {
  const { entries } = useViewModel(model);
  // The constraints keep taps and drags apart on the same button. A mouse must move 5 pixels
  // before a drag starts; a finger must rest for 250 ms without straying more than 8 pixels, so a
  // quick swipe is not taken for a drag.
  const sensors = useSensors(
    useSensor(MouseSensor, { activationConstraint: { distance: 5 } }),
    useSensor(TouchSensor, { activationConstraint: { delay: 250, tolerance: 8 } }),
    useSensor(KeyboardSensor, { coordinateGetter: sortableKeyboardCoordinates }),
  );

  function moveEntry({ active, over }: DragEndEvent) {
    const findPlace = (id: unknown) => entries.findIndex((entry) => entry.id === id);
    const from = findPlace(active.id);
    // Without a tile under the pointer, over is null and the lookup gives -1, so the order stays
    // as it is.
    const place = findPlace(over?.id);
    // Moving towards the end passes one more than the target's index, as counted before the move.
    // Dropping entry 0 on entry 2 passes 3, the gap behind it; dropping entry 2 on entry 0 passes
    // 0, the gap before it.
    if (place >= 0 && place !== from) model.moveUploadEntry(from, place > from ? place + 1 : place);
  }

  function openEntry(entry: MediaUploadEntry, tile: Element) {
    const { status, failure } = entry;
    if (failure?.canRetry) model.uploadMediaEntry(entry);
    else if (failure) showTextToast(failure.text);
    // A tap during the upload ends here without any effect.
    if (status !== 'success') return;
    // Takes all entries, even those still uploading or failed, so that an entry's index is also
    // its index among the items.
    const items = entries.map(({ item }) => item);
    openMediaViewer(items, entries.indexOf(entry), tile);
  }

  // Undefined without onAdd, and then neither of the two places below renders it. Otherwise the
  // invitation decides which one does.
  const addTile = onAdd && (
    <li className={styles.tile}>
      <button type="button" className={styles.add} aria-label="添加" onClick={onAdd}>
        {invitation ?? <Plus size={20} />}
      </button>
    </li>
  );
  return (
    <DndContext sensors={sensors} onDragEnd={moveEntry} accessibility={spokenTexts}>
      <SortableContext items={[...entries]} strategy={horizontalListSortingStrategy}>
        <ul className={styles.grid} style={{ '--tile': `${tileSize}px` }}>
          {invitation && addTile}
          {entries.map((entry, index) => (
            <MediaTile
              key={entry.id}
              entry={entry}
              name={`第${index + 1}个附件`}
              size={tileSize}
              onOpen={(tile) => openEntry(entry, tile)}
              onRemove={() => model.removeUploadEntry(entry)}
            />
          ))}
          {!invitation && addTile}
        </ul>
      </SortableContext>
    </DndContext>
  );
}

/**
 * Kept outside the component, so each render passes the same object.
 */
const spokenTexts = {
  screenReaderInstructions: { draggable: '按空格键拿起，用方向键移动，再按空格键放下。' },
  announcements: {
    onDragStart: () => '已拿起',
    onDragOver: () => '已移动',
    onDragEnd: () => '已放下',
    onDragCancel: () => '已取消',
  },
};

interface MediaTileProps {
  entry: MediaUploadEntry;
  name: string;
  size: number;
  /**
   * Gets the tile's button, which the viewer then receives as the thumbnail to open from.
   */
  onOpen: (tile: Element) => void;
  onRemove: () => void;
}

/**
 * The empty text for a finished upload is filtered out of the label, which is then the name alone.
 */
function describeStatus({ status, failure }: MediaUploadEntry): string {
  if (status === 'success') return '';
  if (status === 'uploading') return '上传中';
  return failure?.canRetry ? '上传失败，点击重试' : '上传失败';
}

/**
 * The list item is what moves, but the drag listeners sit on the open button, so pressing the
 * remove button does not start a drag. That button is absent during an upload. The progress ring's
 * dash offset shrinks as the upload proceeds: 0.9 at progress 0, 0.45 at 0.5 and 0 at 1.
 */
function MediaTile({ entry, name, size, onOpen, onRemove }: MediaTileProps) {
  const { id, item, status, progress, failure } = entry;
  const { setNodeRef, attributes, listeners, transform, transition, isDragging } = useSortable({
    id,
    attributes: { roleDescription: '可以拖动排序' },
  });
  return (
    <li
      ref={setNodeRef}
      className={styles.tile}
      data-dragging={isDragging || undefined}
      style={{ transform: CSS.Translate.toString(transform), transition }}
    >
      <button
        type="button"
        className={styles.open}
        {...attributes}
        {...listeners}
        aria-label={[name, describeStatus(entry)].filter(Boolean).join('，')}
        onClick={({ currentTarget }) => onOpen(currentTarget)}
      >
        <AppImage
          src={getMediaDisplayThumb(item) || getMediaDisplaySource(item)}
          width={size}
          height={size}
          radius={8}
        />
        {status === 'uploading' && (
          <span className={styles.veil}>
            <svg className={styles.progress} viewBox="0 0 32 32" aria-hidden="true">
              <circle
                cx="16"
                cy="16"
                r="11"
                pathLength={1}
                strokeDashoffset={0.9 - progress * 0.9}
              />
            </svg>
          </span>
        )}
        {status === 'failed' && (
          <span className={styles.veil} data-dark>
            {failure?.canRetry ? <RotateCw size={24} /> : <ImageOff size={24} />}
            {failure?.canRetry ? '重试' : '打不开'}
          </span>
        )}
        {status === 'success' && item.type === 'video' && <PlayBadge />}
      </button>
      {status !== 'uploading' && (
        <button
          type="button"
          className={styles.remove}
          aria-label={`删除${name}`}
          onClick={onRemove}
        >
          <X size={12} strokeWidth={3} />
        </button>
      )}
    </li>
  );
}
