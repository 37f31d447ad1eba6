import type { Post } from '#/proto/gen/peltra/campaign_pb';
import { CursorPagedViewModel } from '#/widgets/viewModel/CursorPagedViewModel';
import { useRefreshAfterChange } from '#/widgets/viewModel/hooks';
import type { CampaignItem } from './campaignItem';
import { findCampaignItem } from './campaignQueries';

/** Campaigns that come page by page. */
export abstract class CampaignListViewModel<
  Item extends CampaignItem = CampaignItem,
> extends CursorPagedViewModel<Item> {
  /** The list stays where it is, and only those posts are asked for. */
  refreshCampaigns(hasChanged: (post: Post) => boolean): Promise<void> {
    return this.replaceItems(
      ({ post }) => hasChanged(post),
      async (item) => {
        const changed = await findCampaignItem(item.post.id);
        return changed && { ...item, ...changed };
      },
    );
  }
}

/** Lets a list of campaigns follow what another page has changed of them, or of the clubs that they name. */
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
