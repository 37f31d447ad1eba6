/*
 * Loads the tickets of the wallet page by page and keeps caches of the group details and
 * insurances that belong to them. Each fetched page first waits briefly for those extra answers
 * and is then filtered so that an unpaid order appears once. Rows read the same caches, so an
 * answer that comes too late for the wait can still fill its card.
 */
import { peltraClient } from '#/data/clients';
import { listCampaignDetails } from '#/post/shared/campaignQueries';
import type { ListCampaignDetailsResponse } from '#/proto/gen/peltra/campaign_reading_pb';
import type { TicketFeed } from '#/proto/gen/peltra/ticket_pb';
import { AnswerCache } from '#/widgets/viewModel/AnswerCache';
import {
  CursorPagedViewModel,
  type FetchedPage,
  type PagedItems,
} from '#/widgets/viewModel/CursorPagedViewModel';
import { listUnpaidOnce } from './listUnpaidOnce';

const detailsTimeoutMs = 500;

export class TicketWalletViewModel extends CursorPagedViewModel<TicketFeed> {
  protected override readonly pageSize = 5;
  /** The groups of a campaign's post, by campaign id. */
  readonly details = new AnswerCache((campaignId) => listCampaignDetails({ campaignId }));
  /** The insurances by policy number. */
  readonly insurances = new AnswerCache((policyNo) =>
    peltraClient().callQueryInsuranceInfo({ policyNo }),
  );

  constructor(private readonly isArchive: boolean) {
    super();
  }

  /**
   * Renews both caches along with the list, so that group names and insurances don't stay older
   * than the tickets.
   */
  protected override load(): Promise<PagedItems<TicketFeed>> {
    this.details.refresh();
    this.insurances.refresh();
    return super.load();
  }

  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<TicketFeed>> {
    // An empty cursor means the first page, which has nothing before it. For later pages the
    // listed tickets are needed to recognise an unpaid order that is already shown.
    const before = cursor ? (this.viewState.data?.items ?? []) : [];
    // A refresh loads as many tickets as are shown, to keep the scroll position.
    const shown = cursor ? 0 : (this.viewState.data?.items.length ?? 0);
    // With 12 tickets shown and a limit of 5, a refresh asks for 12, while a later page asks for
    // 5.
    const { feeds, nextCursor } = await peltraClient().callListMyTicketFeed({
      pagination: { cursor, limit: Math.max(limit, shown) },
      archived: this.isArchive,
    });
    await this.awaitDetails(feeds);
    return { items: listUnpaidOnce(feeds, before), nextCursor };
  }

  /** Waits a short time for the names on the tickets, so that a ticket doesn't grow after it is shown. */
  private async awaitDetails(feeds: readonly TicketFeed[]): Promise<void> {
    // Asks only for answers that the caches don't hold yet. A missing id leaves a falsy value in
    // the list, which Promise.all passes through.
    const answers = feeds.flatMap(({ bundle, ticket }) => {
      const { campaignId } = bundle?.bundle ?? {};
      const { policyNo } = ticket?.participant?.insuranceInfo ?? {};
      return [
        campaignId && !this.details.peek(campaignId) && this.details.get(campaignId),
        policyNo && !this.insurances.peek(policyNo) && this.insurances.get(policyNo),
      ];
    });
    // Resolves instead of rejecting, so slow answers delay the tickets by at most this time and
    // don't fail the page.
    const timeout = new Promise((resolve) => setTimeout(resolve, detailsTimeoutMs));
    await Promise.race([Promise.all(answers), timeout]);
  }
}

/**
 * Undefined both before the response has arrived and when it has no entry for the campaign.
 */
export const findDetail = (response: ListCampaignDetailsResponse | undefined, campaignId: string) =>
  response?.details.find(({ campaignInfo }) => campaignInfo?.id === campaignId);
