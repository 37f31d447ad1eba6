/*
 * Runs the log commands of the page one at a time: appends a line, deletes one log or deletes the
 * whole log folder. Each message is chained to `work`, so commands take effect in the order in
 * which they were posted.
 */
import { type LogCommand, logFolder } from './logCommand';
import type { WorkerFileHandle } from './writeWholeFile';

/** In each folder. The log of a long workout has megabytes. */
const maxFiles = 5;

/** A worker, since only workers can append to a file. A page would copy the whole file for each line. */
let work: Promise<unknown> = Promise.resolve();

self.addEventListener('message', ({ data }: MessageEvent<LogCommand>) => {
  // The `catch` belongs to each link of the chain: without it, one failed command would make
  // `work` reject and skip all later ones. Waiting also matters because a file can have only one
  // open sync access handle.
  work = work.then(() => carryOut(data)).catch((error) => console.debug('not logged:', error));
});

async function carryOut(command: LogCommand): Promise<void> {
  const root = await navigator.storage.getDirectory();
  if (command.path === undefined) return root.removeEntry(logFolder, { recursive: true });

  // For "run/a.log", the folders are "together" and "run", and the name is "a.log".
  const path = `${logFolder}/${command.path}`.split('/');
  const name = path.pop() ?? '';
  let folder = root;
  for (const part of path) folder = await folder.getDirectoryHandle(part, { create: true });
  if (command.kind === 'forget') return folder.removeEntry(name);
  const entry = (await folder.getFileHandle(name, { create: true })) as WorkerFileHandle;
  const file = await entry.createSyncAccessHandle();
  const size = file.getSize();
  try {
    file.write(new TextEncoder().encode(`${command.line}\n`), { at: size });
  } finally {
    file.close();
  }
  // Size 0 before the write means a new log, the only time the number of files grows.
  if (size === 0) await dropOldFiles(folder);
}

async function dropOldFiles(folder: FileSystemDirectoryHandle): Promise<void> {
  const files: File[] = [];
  for await (const entry of folder.values()) {
    if (entry.kind === 'file') files.push(await entry.getFile());
  }
  files.sort((one, other) => other.lastModified - one.lastModified);
  for (const { name } of files.slice(maxFiles)) await folder.removeEntry(name);
}
