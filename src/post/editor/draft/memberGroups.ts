/*
 * Compares the member groups that new campaign groups are limited to with the ones that the club
 * still has, read page by page.
 */
import { peltraClient } from '#/data/clients';
import { CampaignJoinLimit } from '#/proto/gen/peltra/campaign_pb';
import type { CampaignEditorState, CampaignGroupDraft } from './campaignDraft';

/** Finds a new group that nobody could join, since the club has deleted all member groups that it is limited to. */
export async function findUnreachableGroup({
  clubId,
  templateKind,
  groups,
}: CampaignEditorState): Promise<CampaignGroupDraft | undefined> {
  const limited = groups.filter(
    ({ isNew, joinLimit }) => isNew && joinLimit === CampaignJoinLimit.CLUB_MEMBER_GROUPS,
  );
  if (templateKind === 'easily' || limited.length === 0) return undefined;
  const present = await listMemberGroupIds(clubId);
  // One id that still exists is enough. A group with an empty `memberGroupIds` counts as
  // unreachable too.
  return limited.find(({ memberGroupIds }) => !memberGroupIds.some((id) => present.has(id)));
}

async function listMemberGroupIds(clubId: string): Promise<ReadonlySet<string>> {
  const ids = new Set<string>();
  // The empty cursor asks for the first page, and an empty `nextCursor` ends the loop.
  let cursor = '';
  do {
    const request = { pagination: { cursor, limit: 20 } };
    const page = await peltraClient().callListClubMemberGroups(request, { clubId });
    for (const { group } of page.items) if (group) ids.add(group.groupId);
    cursor = page.nextCursor;
  } while (cursor);
  return ids;
}
