import type { KeyValueBox } from '#/data/stores/keyValueCache';

const currentManagedClubKey = 'current_managed_club';

/** The id of the current club; empty for none. */
export const readCurrentManagedClub = (cache: KeyValueBox) =>
  cache.readKeyValueString(currentManagedClubKey);

export const storeCurrentManagedClub = (cache: KeyValueBox, clubId: string) =>
  cache.putKeyValue(currentManagedClubKey, clubId);
