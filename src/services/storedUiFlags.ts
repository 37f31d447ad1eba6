import { appKeyValueCache } from '#/data/stores/keyValueCache';

/** Parts of the route pages that are shown unless they are switched off on this phone. */
export type UiFlag = 'showOfflineMapEntrance' | 'showNewVersionRouteList';

export async function readUiFlag(flag: UiFlag): Promise<boolean> {
  return (await appKeyValueCache.readKeyValueBool(flag)) ?? true;
}

export function writeUiFlag(flag: UiFlag, isOn: boolean): Promise<void> {
  return appKeyValueCache.putKeyValue(flag, isOn);
}
