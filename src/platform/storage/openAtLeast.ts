import { type DBSchema, type IDBPDatabase, type OpenDBCallbacks, openDB } from 'idb';

/**
 * Opens a database of this version or a later one. A newer app may have upgraded it, in another tab or before it was
 * withdrawn, and this one must still read and write its data. So a new version only adds stores, and the number of a
 * withdrawn one is never used again.
 */
export function openAtLeast<Schema extends DBSchema>(
  name: string,
  version: number,
  callbacks: OpenDBCallbacks<Schema>,
): Promise<IDBPDatabase<Schema>> {
  return openDB<Schema>(name, version, callbacks).catch((error) => {
    if (error.name !== 'VersionError') throw error;
    return openDB<Schema>(name, undefined, callbacks);
  });
}
