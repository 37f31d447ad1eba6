import { Lock } from '#/data/lock';
import type { TransferOptions } from '#/data/upload/putFileToStorage';
import type { UploadResult, UploadScenario } from '#/data/upload/uploadFileToStorage';
import { describeRpcError } from '#/data/viewState';
import {
  addLocalFile,
  getLocalFile,
  isSameLocalFile,
  releaseLocalFile,
} from '#/platform/media/localFiles';
import type { MediaItem } from '#/platform/media/mediaItem';
import { createVideoThumbnail } from '#/platform/media/videos';
import { showTextToast } from '../toast/toasts';
import { BaseViewModel } from '../viewModel/BaseViewModel';
import { refuseVideo, UnreadableMediaError, uploadImageFile, uploadVideoFile } from './uploadMedia';

export type MediaUploadStatus = 'uploading' | 'success' | 'failed';

export interface MediaUploadEntry {
  /** Identifies the entry when its item changes or the user reorders the list. */
  readonly id: number;
  readonly item: MediaItem;
  readonly status: MediaUploadStatus;
  /** From 0 to 1, while uploading. */
  readonly progress: number;
  /** The id of the uploaded file. Empty before. */
  readonly objectId: string;
  /** Set if the upload has failed. */
  readonly failure?: MediaUploadFailure;
}

export interface MediaUploadFailure {
  readonly text: string;
  /** False if the phone can't read the file: a retry can't help. */
  readonly canRetry: boolean;
}

export type UploadedMedia = Pick<MediaUploadEntry, 'item' | 'objectId'>;

/** In pixels. Sharp in a tile on all screens. */
const thumbnailSide = 512;

let lastId = 0;

function newEntry(fields: Omit<MediaUploadEntry, 'id' | 'progress'>): MediaUploadEntry {
  return { id: ++lastId, progress: 0, ...fields };
}

const newKnownEntry = ({ item, objectId }: UploadedMedia): MediaUploadEntry =>
  newEntry({ item, objectId, status: objectId ? 'success' : 'failed' });

/**
 * The attachments of an editor. Uploads each as soon as it is added. After a failure, shows a toast and keeps the entry
 * for a retry.
 */
export class MediaUploadListModel extends BaseViewModel {
  entries: readonly MediaUploadEntry[];
  private readonly uploads = new Map<number, { abort: () => void; ended: Promise<void> }>();
  private readonly videoQueue = new Lock();

  constructor(
    private readonly scenario: UploadScenario,
    /** Entries without an object id are uploaded only by `uploadMediaEntry`. */
    media: readonly UploadedMedia[] = [],
  ) {
    super();
    this.entries = media.map(newKnownEntry);
  }

  get uploadingCount(): number {
    return this.entries.filter(({ status }) => status === 'uploading').length;
  }

  /** True when all uploads have succeeded. The editor may send only then. */
  get isComplete(): boolean {
    return this.entries.every(({ status }) => status === 'success');
  }

  /** Skips files that are in the list already, but retries them if they have failed. */
  addPickedMedia(items: readonly MediaItem[]): void {
    // The user may have closed the page while the picker was open.
    if (this.isDisposed) items.forEach(releaseItem);
    else for (const item of items) this.addItem(item);
  }

  /** Restores the entries of a draft and uploads those without an object id. */
  restoreMedia(media: readonly UploadedMedia[]): void {
    if (this.isDisposed) {
      for (const { item } of media) releaseItem(item);
      return;
    }
    const entries = media.map(newKnownEntry);
    this.entries = [...entries, ...this.entries];
    this.notify();
    for (const entry of entries) if (!entry.objectId) void this.uploadMediaEntry(entry);
  }

  /** Starts or retries the upload of an entry. */
  async uploadMediaEntry({ id }: MediaUploadEntry): Promise<void> {
    const entry = this.entries.find((candidate) => candidate.id === id);
    if (!entry || this.uploads.has(id)) return;
    const controller = new AbortController();
    const ended = this.upload(entry, controller.signal);
    this.uploads.set(id, { abort: () => controller.abort(), ended });
    await ended;
  }

  /** Resolves when no upload is running. `isComplete` then tells whether all have succeeded. */
  async waitForUploads(): Promise<void> {
    while (this.uploads.size > 0) {
      await Promise.all([...this.uploads.values()].map(({ ended }) => ended));
    }
  }

  private async upload(entry: MediaUploadEntry, signal: AbortSignal): Promise<void> {
    const { id } = entry;
    this.changeEntry(id, { status: 'uploading', progress: 0, failure: undefined });
    try {
      const item = await this.addThumbnail(entry, signal);
      const onProgress = (progress: number) => this.changeEntry(id, { progress });
      const { remoteUrl, objectId } = await this.uploadItem(item, { signal, onProgress });
      this.changeEntry(id, { status: 'success', item: { ...item, remoteUrl }, objectId });
    } catch (error) {
      console.debug('upload failed:', error);
      if (signal.aborted) return;
      const text = describeRpcError(error);
      const canRetry = !(error instanceof UnreadableMediaError);
      this.changeEntry(id, { status: 'failed', failure: { text, canRetry } });
      showTextToast(text);
    } finally {
      this.uploads.delete(id);
    }
  }

  /** `to` is an index in the list before the move, as a drop between two tiles reports it. */
  moveUploadEntry(from: number, to: number): void {
    const entries = [...this.entries];
    entries.splice(from < to ? to - 1 : to, 0, ...entries.splice(from, 1));
    this.entries = entries;
    this.notify();
  }

  removeUploadEntry({ id }: MediaUploadEntry): void {
    const entry = this.entries.find((candidate) => candidate.id === id);
    if (!entry) return;
    this.entries = this.entries.filter((other) => other !== entry);
    this.letGo(entry);
    this.notify();
  }

  override dispose(): void {
    super.dispose();
    for (const entry of this.entries) this.letGo(entry);
  }

  private addItem(item: MediaItem): void {
    const known = this.entries.find((entry) => isSameLocalFile(entry.item.localUri, item.localUri));
    if (known) releaseItem(item);
    const entry = known ?? newEntry({ item, status: 'failed', objectId: '' });
    if (!known) this.entries = [...this.entries, entry];
    if (entry.status === 'failed') this.uploadMediaEntry(entry);
  }

  /** Creates the thumbnail of a video from its first frame. */
  private async addThumbnail(
    { id, item }: MediaUploadEntry,
    signal: AbortSignal,
  ): Promise<MediaItem> {
    if (item.type !== 'video' || item.localThumbUri) return item;
    const file = getLocalFile(item.localUri);
    const thumbnail = await createVideoThumbnail(file, thumbnailSide).catch(refuseVideo);
    signal.throwIfAborted();
    if (!thumbnail) return item;
    const shownItem = { ...item, localThumbUri: addLocalFile(thumbnail) };
    this.changeEntry(id, { item: shownItem });
    return shownItem;
  }

  /** Uploads pictures in parallel, but videos one after the other. */
  private async uploadItem(item: MediaItem, transfer: TransferOptions): Promise<UploadResult> {
    const file = getLocalFile(item.localUri);
    const { scenario } = this;
    if (item.type === 'image') return uploadImageFile(file, scenario, transfer);
    if (item.type === 'video') {
      return this.videoQueue.run(() => uploadVideoFile(file, scenario, transfer));
    }
    throw new UnreadableMediaError('不支持的文件格式');
  }

  private changeEntry(id: number, changes: Partial<MediaUploadEntry>): void {
    this.entries = this.entries.map((entry) =>
      entry.id === id ? { ...entry, ...changes } : entry,
    );
    this.notify();
  }

  private letGo({ id, item }: MediaUploadEntry): void {
    this.uploads.get(id)?.abort();
    releaseItem(item);
  }
}

function releaseItem({ localUri, localThumbUri }: MediaItem): void {
  releaseLocalFile(localUri);
  releaseLocalFile(localThumbUri);
}
