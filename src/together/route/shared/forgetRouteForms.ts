import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { deleteKeptFiles, type KeptMedia } from '#/widgets/upload/MediaKeeper';

export const routeFormsKey = 'route_forms';

/** For a log-out. When a session has merely expired, the input waits for the person's return. */
export async function forgetRouteForms(): Promise<void> {
  const { box } = userKeyValueCache;
  const reading = box.readKeyValueString(routeFormsKey);
  void box.removeKeyValue(routeFormsKey);
  const drafts: Record<string, KeptMedia> = JSON.parse((await reading) || '{}');
  await deleteKeptFiles(Object.values(drafts).map(({ id }) => id));
}
