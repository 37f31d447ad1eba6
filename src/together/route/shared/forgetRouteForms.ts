import { userKeyValueCache } from '#/data/stores/keyValueCache';
import { deleteKeptFiles, type KeptMedia } from '#/widgets/upload/MediaKeeper';

export const routeFormsKey = 'route_forms';

/** Call at a log-out, not when a session expires: then the drafts wait for the user's next log-in. */
export async function forgetRouteForms(): Promise<void> {
  const { box } = userKeyValueCache;
  const reading = box.readKeyValueString(routeFormsKey);
  void box.removeKeyValue(routeFormsKey);
  const drafts: Record<string, KeptMedia> = JSON.parse((await reading) || '{}');
  await deleteKeptFiles(Object.values(drafts).map(({ id }) => id));
}
