import type { KeyValueBox } from '#/data/stores/keyValueCache';
import { deleteKeptFiles, type KeptMedia } from '#/widgets/upload/MediaKeeper';

/** Rename this key when a field changes its meaning: that drops old drafts. New fields get their defaults. */
export const campaignDraftsKey = 'campaign_drafts';

/** For a deleted account. Its drafts are deleted with its box, but their pictures are files. */
export async function deleteCampaignDraftFiles(box: KeyValueBox): Promise<void> {
  const drafts = await box.getKeyValue(campaignDraftsKey);
  if (!Array.isArray(drafts)) return;
  await deleteKeptFiles((drafts as unknown as KeptMedia[]).map(({ id }) => id));
}
