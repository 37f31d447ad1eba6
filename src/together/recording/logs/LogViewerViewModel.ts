/*
 * Reads one log folder at a time and keeps the path to it. Opening the root, a subfolder or the
 * parent each builds a new path and passes it to one method, which reads the entries, stores them
 * with the path and notifies the page.
 */
import { openLogFolder } from '#/platform/files/logFolder';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { describeFile } from './fileTexts';

export type LogEntry =
  | { kind: 'folder'; name: string; folder: FileSystemDirectoryHandle }
  | { kind: 'file'; name: string; file: FileSystemFileHandle; description: string };

/** Lists the folders and files of the logs. */
export class LogViewerViewModel extends BaseViewModel {
  /** Undefined until the folder is read. */
  entries: readonly LogEntry[] | undefined;
  hasFailed = false;
  /** From the root to the open folder. */
  private path: readonly FileSystemDirectoryHandle[] = [];

  get isAtRoot(): boolean {
    return this.path.length <= 1;
  }

  override onStart(): void {
    void this.openRoot();
  }

  readonly openRoot = async (): Promise<void> => {
    try {
      await this.show([await openLogFolder()]);
      this.hasFailed = false;
    } catch (error) {
      console.debug('no logs:', error);
      this.hasFailed = true;
    }
    // Reading notifies while hasFailed still has its old value, so a successful retry needs this
    // second call to remove the error.
    this.notify();
  };

  readonly openFolder = (folder: FileSystemDirectoryHandle) => this.show([...this.path, folder]);

  /** Goes to the root if the parent folder was deleted. */
  readonly openParent = () => this.show(this.path.slice(0, -1)).catch(this.openRoot);

  private async show(path: readonly FileSystemDirectoryHandle[]): Promise<void> {
    const entries: LogEntry[] = [];
    // Nothing is stored until the whole folder is read, so a failure keeps the old entries and
    // path together.
    for await (const entry of path.at(-1)?.values() ?? []) entries.push(await describeEntry(entry));
    // Descending by name: "b.log" comes before "a.log".
    this.entries = entries.sort((one, other) => (one.name < other.name ? 1 : -1));
    this.path = path;
    this.notify();
  }
}

async function describeEntry(
  entry: FileSystemDirectoryHandle | FileSystemFileHandle,
): Promise<LogEntry> {
  const { name } = entry;
  if (entry.kind === 'directory') return { kind: 'folder', name, folder: entry };
  // A file that can't be read stays in the list, without a description.
  const description = await entry.getFile().then(describeFile, () => '');
  return { kind: 'file', name, file: entry, description };
}
