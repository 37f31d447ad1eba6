import { peltraClient } from '#/data/clients';
import { AppException } from '#/data/errors';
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

/** Empty if the person manages no club. */
export async function findCurrentClub(clubStatus?: ClubStatus): Promise<string> {
  const userState = getService(UserStateService);
  if (userState.currentClubId) return userState.currentClubId;
  // After a reload, the club is still loading.
  const { data } = await userState.loadManagedClubAndSetHeader();
  if (data || clubStatus !== ClubStatus.PRE_SET) return data?.club.clubId ?? '';
  // Listed only after its first campaign. The backend returns the same club again.
  return (await peltraClient().callPresetClub({})).clubId;
}

const noOffer = { insuranceCanApply: false, insurancePlans: [] };

/** The first state of the editor: from a stored draft, from a campaign, or empty. */
export async function loadEditorState(
  { postId, action, clubStatus = ClubStatus.ACTIVE }: CreatePostPageArgs,
  clubId: string,
  kept: KeptDraft | undefined,
): Promise<CampaignEditorState> {
  const now = new Date();
  // A draft of a new campaign gets an id when an unanswered request turns out to have published it.
  const editedId = action === 'edit' ? postId : kept?.draft.postId;
  if (editedId) {
    const published = readCampaign(await loadCampaignSource(editedId), 'edit', now);
    const templateKind = findTemplateKind(published);
    const loaded = { mode: 'edit' as const, clubStatus, templateKind, published, ...published };
    if (!kept) return { ...loaded, ...noOffer };
    const { unanswered } = kept;
    return { ...loaded, ...noOffer, unanswered, ...continueEdit(kept, published, now) };
  }
  const common = { mode: 'create' as const, clubStatus, ...noOffer };
  if (kept) {
    const { templateKind, draft, groups, loadedMedia, unanswered } = kept;
    return { ...common, clubId: kept.clubId, templateKind, draft, groups, loadedMedia, unanswered };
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

/** An earlier campaign without its times, in a template that the club may use. */
export async function loadTemplate(
  postId: string,
  { clubId, clubStatus }: Pick<CampaignEditorState, 'clubId' | 'clubStatus'>,
) {
  const source = await loadCampaignSource(postId).catch((cause) => {
    throw new AppException('加载失败', { cause });
  });
  const template = readCampaign(source, 'create', new Date());
  const edition = await findEdition(clubId, clubStatus);
  const templateKind = chooseTemplateKind(template, clubStatus, edition);
  return { ...template, ...noOffer, clubId, templateKind };
}

/** Undefined for a club that isn't founded yet, and if loading fails. */
const findEdition = async (clubId: string, clubStatus: ClubStatus) =>
  clubStatus === ClubStatus.PRE_SET
    ? undefined
    : loadEdition(clubId).catch((error) => void console.debug('edition not loaded:', error));
