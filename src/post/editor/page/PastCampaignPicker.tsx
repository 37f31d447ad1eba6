/*
 * Lists a club's past campaigns in a bottom sheet so that one of them can serve as a template. The
 * cards come page by page from a view model. A tap on a card's button asks for confirmation, and
 * only then does the sheet answer with the id of the post. Nothing is copied here: whoever opened
 * the sheet gets the id and does the rest.
 */
import { peltraClient } from '#/data/clients';
import { CampaignKind } from '#/proto/gen/peltra/campaign_pb';
import { PillButton } from '#/widgets/controls/PillButton';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { AppImage } from '#/widgets/image/AppImage';
import type { RowProps } from '#/widgets/list/ItemList';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { previewOf } from '#/widgets/media/thumbnails';
import { showTitledBottomSheet } from '#/widgets/sheet/bottomSheet';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { CursorPagedViewModel, type FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { type CampaignItem, listCampaignItems } from '../../shared/campaignItem';
import { formatCampaignTimeRange } from '../../shared/campaignTimes';
import styles from './editor.module.css';

class PastCampaignListViewModel extends CursorPagedViewModel<CampaignItem> {
  constructor(private readonly clubId: string) {
    super();
  }

  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<CampaignItem>> {
    // The club's id is sent as the creator, and the kind narrows the list to CREATE_TEAM
    // campaigns.
    const request = {
      id: this.clubId,
      pagination: { cursor, limit },
      campaignKind: CampaignKind.CREATE_TEAM,
    };
    const { items, nextCursor } = await peltraClient().callListCampaignsByCreatorId(request, {
      clubId: this.clubId,
    });
    // The cursor is passed on as the server gave it, whatever listCampaignItems makes of the
    // items, so that paging follows the server's pages and not the number of cards shown.
    return { items: listCampaignItems(items), nextCursor };
  }
}

/** Lets the organiser choose a past campaign of the club. Resolves with the id of its post. */
export const showPastCampaigns = (clubId: string) =>
  showTitledBottomSheet<string>(
    '历史模版一键使用',
    520,
    clubId ? <PastCampaignPicker clubId={clubId} /> : <NoCampaigns />,
  );

/**
 * Stands in for the whole picker if there is no club id, which spares a request, and also for a
 * list that turns out empty.
 */
const NoCampaigns = () => <EmptyStateView title="还没有发布过活动" message="快去发布活动吧~" />;

function PastCampaignPicker({ clubId }: { clubId: string }) {
  const model = usePageViewModel(() => new PastCampaignListViewModel(clubId));
  return (
    <div className={styles.pastCampaigns}>
      <PagedItemList
        model={model}
        empty={<NoCampaigns />}
        getKey={({ post }) => post.id}
        row={PastCampaignCard}
        gap={12}
      />
    </div>
  );
}

function PastCampaignCard({ item: { post, campaign } }: RowProps<CampaignItem>) {
  const answer = useAnswer<string>();
  // Undefined for a post without images; the src below then stays undefined instead of calling
  // previewOf.
  const [cover] = post.images;

  async function use() {
    // Asks first because the chosen campaign takes the place of everything written so far.
    const choice = await showConfirmDialog('确定使用模版', {
      message: '确定使用后，当前已编辑内容不会保存',
    });
    // Any other outcome leaves the picker open, so that the organiser can look for another
    // campaign.
    if (choice === 'right') answer(post.id);
  }

  return (
    <article className={styles.pastCampaign}>
      <AppImage src={cover && previewOf(cover)} width={112} height={96} />
      <div>
        <h3>{campaign.title}</h3>
        <p>{formatCampaignTimeRange(campaign)}</p>
        <p>{post.poi?.name}</p>
      </div>
      <PillButton size="small" tone="dark" onClick={use}>
        使用
      </PillButton>
    </article>
  );
}
