import type { ViewState } from '#/data/viewState';
import type { TicketFeed } from '#/proto/gen/peltra/ticket_pb';
import { tellChange } from '#/services/changes';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { hideLoadingToast, showLoadingToast, showTextToast } from '#/widgets/toast/toasts';

/** Shows that something is on its way, and how it ended. With `feed` it has changed that ticket. */
export async function sendForTicket<Data>(
  pending: Promise<ViewState<Data>>,
  { feed, success }: { feed?: TicketFeed; success?: string } = {},
): Promise<ViewState<Data>> {
  showLoadingToast();
  const viewState = await awaitViewStateWithToast(pending, () => {
    if (feed) tellTicketChange(feed);
    if (success) showTextToast(success);
  });
  hideLoadingToast();
  return viewState;
}

/** The places and faces of the campaign change with its tickets. */
export function tellTicketChange({ bundle }: TicketFeed): void {
  const { id = '', campaign } = bundle?.bundle ?? {};
  tellChange('order', id);
  tellChange('campaign', campaign?.base?.postId ?? '');
}
