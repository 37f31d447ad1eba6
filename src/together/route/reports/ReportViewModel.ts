/*
 * Provides a single report for its page. If the opener passed the item, it is shown at once and
 * the start of the base class is skipped; otherwise `load` fetches the reports of the route and
 * picks the one with the wanted id.
 */
import { routeClient } from '#/data/clients';
import { AppException } from '#/data/errors';
import { newSuccessViewState } from '#/data/viewState';
import type { ListIntelligenceResponse_Item } from '#/proto/gen/route_pb';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import type { ReplyIntelligenceArgs } from '../routes';

/** The report that the opener has passed. After a reload, it is loaded. */
export class ReportViewModel extends PagedListViewModel<ListIntelligenceResponse_Item> {
  constructor(private readonly args: ReplyIntelligenceArgs) {
    super();
    if (args.item) this.viewState = newSuccessViewState(args.item);
  }

  override onStart(): void {
    if (!this.args.item) super.onStart();
  }

  protected async load(): Promise<ListIntelligenceResponse_Item> {
    const { routeId, reportId } = this.args;
    const { items } = await routeClient().callListIntelligence({ routeId });
    const item = items.find(({ intelligence }) => intelligence?.id === reportId);
    // The report may be absent from the list, for example after it was deleted. Throwing reports
    // this as a failed load instead of an empty page.
    if (!item) throw new AppException('没有找到这条情报');
    return item;
  }
}
