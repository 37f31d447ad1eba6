/*
 * Keeps a paged list of campaigns current without loading it all again. Notices of changed
 * campaigns or clubs arrive as ids, become a test on posts, and each item that matches is fetched
 * again by its post id.
 */
import type { Post } from '#/proto/gen/peltra/campaign_pb';
import { CursorPagedViewModel } from '#/widgets/viewModel/CursorPagedViewModel';
import { useRefreshAfterChange } from '#/widgets/viewModel/hooks';
import type { CampaignItem } from './campaignItem';
import { findCampaignItem } from './campaignQueries';

export abstract class CampaignListViewModel<
  Item extends CampaignItem = CampaignItem,
> extends CursorPagedViewModel<Item> {
  /** Reloads only the changed posts, and keeps the scroll position. */
  refreshCampaigns(hasChanged: (post: Post) => boolean): Promise<void> {
    return this.replaceItems(
      ({ post }) => hasChanged(post),
      async (item) => {
        const changed = await findCampaignItem(item.post.id);
        // The old item is spread first, so extra fields of `Item` survive while `post` and
        // `campaign` are replaced. For a campaign that is gone, undefined is passed on instead.
        return changed && { ...item, ...changed };
      },
    );
  }
}

/** Updates the list when another page has changed its campaigns or their clubs. */
export function useCampaignChanges<Item extends CampaignItem>(
  campaigns: CampaignListViewModel<Item>,
  isShown = true,
): void {
  useRefreshAfterChange(
    'campaign',
    (ids) => campaigns.refreshCampaigns(({ id }) => ids.includes(id)),
    isShown,
  );
  useRefreshAfterChange(
    'club',
    (ids) => campaigns.refreshCampaigns(({ clubId }) => ids.includes(clubId)),
    isShown,
  );
}
