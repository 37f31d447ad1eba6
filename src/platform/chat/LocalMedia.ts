/*
 * Holds local URLs for own media files by message id, from `add` until `release`, and lays them
 * over the content in `localize`.
 */
import { addLocalFile, releaseLocalFile } from '../media/localFiles';
import type { MessageContent } from './chatTypes';
import type { PendingFiles } from './store/ChatDatabase';

interface LocalAddresses {
  localUri?: string;
  localSnapshotUri?: string;
}

/** Local URLs for the media of own messages, which are shown without a download. */
export class LocalMedia {
  private readonly addresses = new Map<string, LocalAddresses>();

  add(id: string, { url, snapshotUrl }: PendingFiles): void {
    // The first call for an id wins: a second entry would replace the URLs that `release` must
    // give back.
    if (!url || this.addresses.has(id)) return;
    this.addresses.set(id, {
      localUri: addLocalFile(toFile(url)),
      localSnapshotUri: snapshotUrl && addLocalFile(toFile(snapshotUrl)),
    });
  }

  /** Adds the local URLs, if there are any. */
  localize(id: string, content: MessageContent): MessageContent {
    // Without an entry this spreads undefined, which adds nothing, so the content is just copied.
    return { ...content, ...this.addresses.get(id) };
  }

  release(): void {
    for (const { localUri, localSnapshotUri } of this.addresses.values()) {
      if (localUri) releaseLocalFile(localUri);
      if (localSnapshotUri) releaseLocalFile(localSnapshotUri);
    }
    this.addresses.clear();
  }
}

export const toFile = (file: Blob) =>
  file instanceof File ? file : new File([file], 'file', file);
