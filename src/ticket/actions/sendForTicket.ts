import { AppException, isRefusal } from '#/data/errors';
import { type ViewState, wrapAsViewState } from '#/data/viewState';
import type { TicketFeed, TicketInfo } from '#/proto/gen/peltra/ticket_pb';
import { tellChange } from '#/services/changes';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import { findTicket } from '../shared/findTicket';

/** Shows a loading indicator, and a toast if the request fails. */
export const sendForTicket = <Data>(pending: Promise<Data>): Promise<ViewState<Data>> =>
  awaitViewStateWithToast(showLoadingWhile('处理中...', wrapAsViewState(pending)));

interface TicketChange {
  /** The toast after a success. */
  success?: string;
  /**
   * Checks after a lost answer whether the change has happened. The ticket is undefined if the user no longer has it.
   */
  hasHappened?: (ticket: TicketInfo | undefined) => boolean;
}

/** Waits for a change of the ticket and shows the result. Resolves with true if it has happened. */
export async function changeTicket(
  feed: TicketFeed,
  change: Promise<unknown>,
  { success, hasHappened = (ticket) => ticket?.state !== feed.ticket?.state }: TicketChange = {},
): Promise<boolean> {
  const { state } = await sendForTicket(
    change.catch(async (error) => {
      if (isRefusal(error)) throw error;
      const isDone = await findTicket(feed.id).then(hasHappened, () => false);
      if (!isDone) throw new AppException('正在核对，请以票夹为准', { cause: error });
    }),
  );
  tellTicketChange(feed);
  if (state === 'success' && success) showTextToast(success);
  return state === 'success';
}

/** Also tells the campaign's pages, since its free places and participants change, too. */
export function tellTicketChange({ bundle }: TicketFeed): void {
  const { id = '', campaign } = bundle?.bundle ?? {};
  tellChange('order', id);
  tellChange('campaign', campaign?.base?.postId ?? '');
}
