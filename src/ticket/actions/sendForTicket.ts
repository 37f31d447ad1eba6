import { AppException, isRefusal } from '#/data/errors';
import { type ViewState, wrapAsViewState } from '#/data/viewState';
import type { TicketFeed, TicketInfo } from '#/proto/gen/peltra/ticket_pb';
import { tellChange } from '#/services/changes';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import { findTicket } from '../shared/findTicket';

/** Shows that something is on its way, and why it failed. */
export const sendForTicket = <Data>(pending: Promise<Data>): Promise<ViewState<Data>> =>
  awaitViewStateWithToast(showLoadingWhile('处理中...', wrapAsViewState(pending)));

interface TicketChange {
  /** Says that it has happened. */
  success?: string;
  /** Tells it from the ticket as it is afterwards; there is none when the person no longer has it. */
  hasHappened?: (ticket: TicketInfo | undefined) => boolean;
}

/** Awaits what changes the ticket, and says how that ended. True when it has happened. */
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

/** The places and faces of the campaign change with its tickets. */
export function tellTicketChange({ bundle }: TicketFeed): void {
  const { id = '', campaign } = bundle?.bundle ?? {};
  tellChange('order', id);
  tellChange('campaign', campaign?.base?.postId ?? '');
}
