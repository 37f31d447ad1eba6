import { appKeyValueCache } from '#/data/stores/keyValueCache';

/** What the route pages show until it is switched off on this phone. */
export type UiFlag = 'showOfflineMapEntrance' | 'showNewVersionRouteList';

export async function readUiFlag(flag: UiFlag): Promise<boolean> {
  return (await appKeyValueCache.readKeyValueBool(flag)) ?? true;
}

export function writeUiFlag(flag: UiFlag, isOn: boolean): Promise<void> {
  return appKeyValueCache.putKeyValue(flag, isOn);
}
