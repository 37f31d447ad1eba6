import { CursorPagedViewModel } from '#/widgets/viewModel/CursorPagedViewModel';
import type { CampaignItem } from './campaignItem';
import { findCampaignItem } from './campaignQueries';

/** Campaigns that come page by page. */
export abstract class CampaignListViewModel<
  Item extends CampaignItem = CampaignItem,
> extends CursorPagedViewModel<Item> {
  /** For `useRefreshAfterChange`: the list stays where it is, and only those posts are asked for. */
  readonly refreshCampaigns = (postIds: readonly string[]): Promise<void> =>
    this.replaceItems(
      ({ post }) => postIds.includes(post.id),
      async (item) => {
        const changed = await findCampaignItem(item.post.id);
        return changed && { ...item, ...changed };
      },
    );
}
