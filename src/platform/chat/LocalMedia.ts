import { addLocalFile, releaseLocalFile } from '../media/localFiles';
import type { MessageContent } from './chatTypes';
import type { LetterFiles } from './store/ChatDatabase';

interface LocalAddresses {
  localUri?: string;
  localSnapshotUri?: string;
}

/** The files of messages that were written here, so that they show without a network. */
export class LocalMedia {
  private readonly addresses = new Map<string, LocalAddresses>();

  add(id: string, { url, snapshotUrl }: LetterFiles): void {
    if (!url || this.addresses.has(id)) return;
    this.addresses.set(id, {
      localUri: addLocalFile(toFile(url)),
      localSnapshotUri: snapshotUrl && addLocalFile(toFile(snapshotUrl)),
    });
  }

  /** As the phone shows it that holds the files itself. */
  localize(id: string, content: MessageContent): MessageContent {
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
