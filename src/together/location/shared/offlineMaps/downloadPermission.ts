/*
 * Keeps the user's choice about map downloads over mobile data in the app's key-value cache.
 */
import { appKeyValueCache } from '#/data/stores/keyValueCache';

/** The permission to download maps over mobile data, with the stored values. */
export const DownloadPermission = { none: '0', once: '1', always: '2' } as const;
export type DownloadPermission = (typeof DownloadPermission)[keyof typeof DownloadPermission];

const key = 'downloadOfflineMapState';

export async function readDownloadPermission(): Promise<DownloadPermission> {
  const stored = await appKeyValueCache.readKeyValueString(key);
  // A missing or unknown stored value counts as `none`, so callers get one of the three
  // permissions in any case.
  return Object.values(DownloadPermission).find((one) => one === stored) ?? DownloadPermission.none;
}

export const saveDownloadPermission = (permission: DownloadPermission) =>
  appKeyValueCache.putKeyValue(key, permission);
