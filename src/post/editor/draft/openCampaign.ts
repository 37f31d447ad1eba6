import { ClubStatus } from '#/proto/gen/peltra/club_pb';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import type { CreatePostPageArgs } from '../../routes';
import { loadEdition } from '../groups/passGate';
import { type CampaignEditorState, newCampaignDraft, newCampaignGroup } from './campaignDraft';
import { continueEdit } from './carryOver';
import { chooseTemplateKind, findTemplateKind } from './draftRules';
import type { KeptDraft } from './keptDrafts';
import { loadCampaignSource, readCampaign } from './readCampaign';

/** Empty for somebody who manages none. */
export async function findCurrentClub(): Promise<string> {
  const userState = getService(UserStateService);
  if (userState.currentClubId) return userState.currentClubId;
  // After a reload the club is still being asked for.
  const { data } = await userState.loadManagedClubAndSetHeader();
  return data?.club.clubId ?? '';
}

/** What the editor begins with: what was kept, a campaign, or nothing yet. */
export async function openCampaign(
  { postId, action, clubStatus = ClubStatus.ACTIVE }: CreatePostPageArgs,
  clubId: string,
  kept: KeptDraft | undefined,
): Promise<CampaignEditorState> {
  const offer = { insuranceCanApply: false, insurancePlans: [] };
  const now = new Date();
  // A new campaign has an id once it turned out that an unanswered try has published it.
  const editedId = action === 'edit' ? postId : kept?.draft.postId;
  if (editedId) {
    const published = readCampaign(await loadCampaignSource(editedId), 'edit', now);
    const templateKind = findTemplateKind(published);
    const loaded = { mode: 'edit' as const, clubStatus, templateKind, published, ...published };
    if (!kept) return { ...loaded, ...offer };
    const written = { ...kept, loadedMedia: kept.media };
    const { unanswered } = kept;
    return { ...loaded, ...offer, unanswered, ...continueEdit(written, published, now) };
  }
  const common = { mode: 'create' as const, clubStatus, ...offer };
  if (kept) {
    const { templateKind, draft, groups, unanswered, media } = kept;
    const written = { clubId: kept.clubId, templateKind, draft, groups, unanswered };
    return { ...common, ...written, loadedMedia: media };
  }
  const begun = postId
    ? readCampaign(await loadCampaignSource(postId), 'create', now)
    : { clubId, draft: newCampaignDraft(), groups: [newCampaignGroup('第一组')], loadedMedia: [] };
  const edition = await findEdition(begun.clubId, clubStatus);
  const templateKind = edition?.isProfessional
    ? 'professional'
    : chooseTemplateKind(begun, clubStatus, edition);
  return { ...common, ...begun, templateKind };
}

/** None for a club that is still to be founded, and while it can't be asked for. */
export const findEdition = async (clubId: string, clubStatus: ClubStatus) =>
  clubStatus === ClubStatus.PRE_SET
    ? undefined
    : loadEdition(clubId).catch((error) => void console.debug('edition not loaded:', error));
