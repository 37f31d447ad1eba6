import { ClubStatus } from '#/proto/gen/peltra/club_pb';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import type { CreatePostPageArgs } from '../../routes';
import { type CampaignEditorState, newCampaignDraft, newCampaignGroup } from './campaignDraft';
import { findTemplateKind } from './draftRules';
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
  if (postId && action === 'edit') {
    const published = readCampaign(await loadCampaignSource(postId), 'edit', now);
    const templateKind = findTemplateKind(published);
    const loaded = { mode: action, clubStatus, templateKind, published, ...published, ...offer };
    return kept ? continueEdit(loaded, kept) : loaded;
  }
  const common = { mode: 'create' as const, clubStatus, ...offer };
  if (kept) return { ...common, ...takeKept(kept), groups: kept.groups };
  const begun = postId
    ? readCampaign(await loadCampaignSource(postId), 'create', now)
    : { clubId, draft: newCampaignDraft(), groups: [newCampaignGroup('第一组')], loadedMedia: [] };
  const templateKind = (await prefersProfessional(clubStatus))
    ? 'professional'
    : findTemplateKind(begun);
  return {
    ...common,
    ...begun,
    templateKind: clubStatus === ClubStatus.PRE_SET ? 'easily' : templateKind,
  };
}

/** The groups of then would undo what somebody else has changed since. */
function continueEdit(loaded: CampaignEditorState, kept: KeptDraft): CampaignEditorState {
  // As texts: what isn't set is missing in the one and `undefined` in the other.
  const isUnchanged = JSON.stringify(kept.publishedGroups) === JSON.stringify(loaded.groups);
  return { ...loaded, ...takeKept(kept), groups: isUnchanged ? kept.groups : loaded.groups };
}

const takeKept = ({ clubId, templateKind, draft, sent, media }: KeptDraft) => ({
  clubId,
  templateKind,
  draft,
  sent,
  loadedMedia: media,
});

async function prefersProfessional(clubStatus: ClubStatus): Promise<boolean> {
  if (clubStatus === ClubStatus.PRE_SET) return false;
  return getService(UserStateService)
    .hasActiveProfessionalSubscription()
    .catch(() => false);
}
