/*
 * Joins a ticket from the wallet list with its group name and insurance, and connects the buttons
 * of the card to the ticket actions. The ticket comes with the list, while the other two answers
 * come from caches of the wallet model and may arrive later. From the ticket, the insured name and
 * the present time a state is computed on each render, which decides both what the card shows and
 * what the menu offers. Actions that can change the ticket are followed by a quiet refresh, so the
 * new state comes from the reloaded list and not from a local edit.
 */
import { usePresentTime } from '#/navigation/pageHooks';
import { openPostDetail } from '#/post/routes';
import type { TicketFeed } from '#/proto/gen/peltra/ticket_pb';
import type { RowProps } from '#/widgets/list/ItemList';
import { showTextToast } from '#/widgets/toast/toasts';
import { useAnswerOf } from '#/widgets/viewModel/AnswerCache';
import { passTicketOn } from '../actions/passTicketOn';
import { showTicketMenu } from '../actions/TicketMenu';
import * as actions from '../actions/ticketActions';
import { quitCampaign } from '../refund/quitCampaign';
import { TicketCard } from './TicketCard';
import { findDetail, type TicketWalletViewModel } from './TicketWalletViewModel';
import { computeTicketCardState, type TicketMenuItem } from './ticketCardState';

/** A ticket with its group, its insurance and its actions. */
export function TicketRow({ item: feed, model }: RowProps<TicketFeed>) {
  // RowProps knows only a general model. The row needs the two caches, so it works only in a list
  // whose model is a TicketWalletViewModel.
  const wallet = model as TicketWalletViewModel;
  // A missing id becomes an empty string because the cache hooks below must run on every render
  // and can't be skipped.
  const { campaignId = '', campaign } = feed.bundle?.bundle ?? {};
  const policyNo = feed.ticket?.participant?.insuranceInfo?.policyNo ?? '';
  const groupName = findDetail(useAnswerOf(wallet.details, campaignId), campaignId)?.groupName;
  const insurance = useAnswerOf(wallet.insurances, policyNo);
  const insuredName = insurance?.name ?? '';
  const state = computeTicketCardState(feed, insuredName, usePresentTime());

  /** Reloads the wallet after each action, also after a failure. */
  const change = (action: () => Promise<unknown>) => async () => {
    // The refresh has to wait for the action, or it could fetch the ticket as it was before the
    // change.
    await action();
    await wallet.refreshQuietly();
  };

  /** Doesn't wait for the wallet, since a ticket that wasn't sent can be passed on again at once. */
  async function passOn() {
    await passTicketOn(feed, state.insurance);
    void wallet.refreshQuietly();
  }

  // Serves both 'quit' and 'quitWaiting'. If the campaign is missing, a toast appears instead, and
  // the wallet is still refreshed by the wrapper.
  async function quit() {
    // Use the terms of the purchase: the organiser may have changed the group since then.
    if (campaign?.campaign) await quitCampaign(feed, campaign.campaign);
    else showTextToast('没有找到分组信息');
  }

  // The Record type demands an entry for each menu item, so a new item doesn't compile until it
  // has an action here.
  const menuActions: Record<TicketMenuItem, () => unknown> = {
    // The address is undefined while only the policy number is known and the insurance answer is
    // still on its way.
    viewPolicy: () => actions.openPolicyFile(policyNo, insurance?.insuranceInfo?.epolicyAddress),
    contactOrganiser: () => actions.contactOrganiser(feed),
    quit: change(quit),
    quitWaiting: change(quit),
    cancelOrder: change(() => actions.cancelOrder(feed)),
    giveBack: change(() => actions.giveBack(feed)),
    fillQuestionnaire: () => actions.fillQuestionnaire(feed),
  };

  // Runs the chosen action after the menu has returned its choice. Without a choice nothing
  // happens.
  async function openMenu() {
    const { contactOrganiser } = menuActions;
    const chosen = await showTicketMenu({ items: state.menu, onContact: contactOrganiser });
    if (chosen) await menuActions[chosen]();
  }

  return (
    <TicketCard
      feed={feed}
      state={state}
      groupName={groupName}
      insuredName={insuredName}
      onOpen={() => {
        const { postId = '' } = campaign?.base ?? {};
        return openPostDetail({ postId, campaignId });
      }}
      onCheckIn={change(() =>
        actions.checkIn(feed, {
          groupName: groupName ?? '',
          isInsuranceClaimable: state.insurance === 'claimable',
        }),
      )}
      onPay={() => actions.openUnpaidOrder(feed)}
      onPassOn={passOn}
      onInsurance={change(() => actions.openTicketInsurance(feed))}
      onMenu={openMenu}
    />
  );
}
