import { peltraClient } from '#/data/clients';
import { AppException, CodedException, ErrorCode } from '#/data/errors';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { describeRpcError, wrapAsViewState } from '#/data/viewState';
import { navigation } from '#/navigation/navigator';
import { buildRouteLocation } from '#/navigation/routeDef';
import { extendTap } from '#/navigation/strayTaps';
import { confirmWaiting } from '#/post/shared/confirmWaiting';
import type { IdentityInfo } from '#/proto/gen/peltra/identity_pb';
import { openQuestionnaire } from '#/questionnaire/routes';
import { AnswerDraft } from '#/questionnaire/shared/AnswerDraft';
import { lacksAnswers, sendAnswersOfOrder } from '#/questionnaire/shared/sendAnswers';
import { tellChange } from '#/services/changes';
import { openTicketWallet, ticketWalletRoute } from '#/ticket/routes';
import { sendInBackground } from '#/widgets/toast/sendInBackground';
import { showTextToast } from '#/widgets/toast/toasts';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { type PlaceOrderRouteArgs, placeOrderRoute } from '../routes';
import { OrderStatus } from '../shared/orderStatus';
import { type DuePayment, payOrder } from '../shared/payOrder';
import { loadOrder, type PlacedOrder } from '../shared/placedOrder';
import { listPolicyholders, parseIds } from '../shared/policyholders';
import { CampaignOrder } from './CampaignOrder';
import { describeNewTerms } from './newTerms';
import { showNewTermsDialog } from './newTermsDialog';
import {
  chooseWallet,
  computeAmount,
  countTickets,
  findMissing,
  type OrderChoices,
} from './orderRules';
import {
  type LoadedGroup,
  loadPlaceOrderData,
  type PlaceOrderData,
  summariseGroup,
} from './placeOrderData';

const paymentQuestion = {
  title: '支付结果',
  message: '是否支付成功',
  cancelText: '支付失败',
  confirmText: '支付成功',
};

/** The order that the person has agreed to by their tap. */
interface Deal {
  /** The page at that moment. */
  data: PlaceOrderData;
  ticketCount: number;
  /** In fen. */
  amount: number;
}

/** `confirm` leads from the tap to the tickets. Its steps stand below it, in their order. */
export class PlaceOrderViewModel extends PagedListViewModel<PlaceOrderData> {
  choices: OrderChoices = {
    ticketCount: 1,
    payMethod: 'wechat',
    hasConsented: false,
    identities: [],
  };
  /** True while the person orders or pays: the choices must stay as they were at the tap. */
  isConfirming = false;
  private readonly order: CampaignOrder;
  /** True if the person has agreed to the waiting list, by opening the page for it or when the last place went. */
  private hasAcceptedWaiting: boolean | undefined;

  constructor(
    private readonly args: PlaceOrderRouteArgs,
    private readonly seen: LoadedGroup | undefined,
  ) {
    super();
    const { campaignId, orderId, olderOrderIds, ticketCount = 1 } = args;
    this.choices.ticketCount = ticketCount;
    // Writes `currentArgs` to the address, for a reload before the answer.
    this.order = new CampaignOrder(campaignId, () => this.notify());
    this.order.id = orderId;
    this.order.olderIds = olderOrderIds ? parseIds(olderOrderIds) : undefined;
  }

  /** With the order and the choices: after a reload, the page must not offer to buy again, nor ask again. */
  get currentArgs(): PlaceOrderRouteArgs {
    const { data } = this.viewState;
    if (!data) return this.args;
    const ids = this.choices.identities.map(({ id }) => id);
    const count = countTickets(data, this.choices);
    return {
      ...this.args,
      orderId: this.order.id,
      policyholderList: ids.length > 0 ? JSON.stringify(ids) : undefined,
      ticketCount: count > 1 ? count : undefined,
      olderOrderIds: this.order.olderIds && JSON.stringify(this.order.olderIds),
    };
  }

  /** The button that orders appears under the finger that has opened the page: an impatient second tap must not order. */
  override onStart(): void {
    const endTap = extendTap();
    void this.reloadViewState().then(endTap);
  }

  protected async load(): Promise<PlaceOrderData> {
    const data = await loadPlaceOrderData({ ...this.args, orderId: this.order.id });
    this.order.id ??= data.order?.id;
    this.hasAcceptedWaiting ??= data.isWaiting;
    if (!this.viewState.data) this.choices.identities = await findChosen(this.args);
    const { questionnaireId } = data.summary;
    if (questionnaireId) {
      const draft = new AnswerDraft(questionnaireId, '');
      if (!data.order) await takeBackAnswers(draft);
      // At the end: after a reload, the person may submit newer answers above this page while it loads.
      const submitted = await draft.readSubmitted();
      this.choices.questionnaire ??= submitted;
    }
    return data;
  }

  override setViewStateSuccess(data: PlaceOrderData): void {
    const shown = this.viewState.data;
    // An order that another phone makes meanwhile stays new: after a failure, the next tap must find it, not order again.
    const { knownOrderIds } = shown ?? data;
    super.setViewStateSuccess({ ...data, knownOrderIds });
    // The organiser may have changed the terms while the person was reading the campaign's page. An order has its own.
    if (shown || !this.seen || data.order) return;
    const summary = { ...data.summary, ...summariseGroup(this.seen) };
    showNewTerms({ ...data, summary }, data);
  }

  readonly choose = (choices: Partial<OrderChoices>): void => {
    this.choices = { ...this.choices, ...choices };
    this.notify();
  };

  /** Creates the order if there is none, and pays it. Must run during the tap itself. */
  readonly confirm = async (): Promise<void> => {
    const { choices } = this;
    const { data } = this.viewState;
    if (!data) return;
    const missing = findMissing(data, choices);
    if (missing) return showTextToast(missing);
    const deal = {
      data,
      ticketCount: countTickets(data, choices),
      amount: computeAmount(data, choices),
    };
    if (data.isWaiting && !this.hasAcceptedWaiting) {
      this.hasAcceptedWaiting = await confirmWaiting();
      if (!this.hasAcceptedWaiting) return;
    }
    this.setConfirming(true);
    try {
      await this.pay(deal);
    } catch (error) {
      await this.explainFailure(error);
    } finally {
      this.setConfirming(false);
    }
  };

  private setConfirming(isConfirming: boolean): void {
    this.isConfirming = isConfirming;
    this.notify();
  }

  private async pay(deal: Deal): Promise<void> {
    const { data, amount } = deal;
    const prepare = () => this.preparePayment(deal);
    const isFree = amount === 0 && !data.order;
    let hasPaid: boolean | undefined;
    try {
      // Without an open order, somebody who left now would see no sign of the ticket, and could order another one.
      const isDue = !isFree || (await this.whileSubmitting(prepare()));
      if (isDue) hasPaid = await payOrder(this.choices.payMethod, prepare, paymentQuestion);
      if (hasPaid !== undefined) {
        const { data: order } = await wrapAsViewState(this.order.read());
        if (order) this.showOrder(order);
      }
    } finally {
      this.tellChanges(data);
    }
    // The person may report a successful payment as failed, and the backend may not know of a payment yet.
    const { order } = this.viewState.data ?? {};
    const isPaid =
      order?.status === OrderStatus.pay || (hasPaid && order?.status === OrderStatus.create);
    if (isPaid) await this.finish();
  }

  /** Returns undefined if the amount or the terms have changed: the person pays only for what the page has shown. */
  private async preparePayment(deal: Deal): Promise<DuePayment | undefined> {
    const { data, amount } = deal;
    const current = await loadPlaceOrderData({ ...this.args, orderId: this.order.id });
    // A person who has left the page meanwhile doesn't want the order any more.
    if (this.isDisposed) return undefined;
    this.setViewStateSuccess(current);
    if (showNewTerms(data, current)) return undefined;

    const order = await (this.order.isPlaced ? this.order.read() : this.placeOrder(deal));
    this.showOrder(order);
    if (order.status !== OrderStatus.create || this.isDisposed) return undefined;
    if (order.totalPrice !== amount) {
      showTextToast('金额有变化，请确认后再支付');
      return undefined;
    }
    return { orderId: order.id, amount, recipientName: data.summary.organiserName };
  }

  private async placeOrder({ data, ticketCount }: Deal): Promise<PlacedOrder> {
    const { isWaiting, knownOrderIds } = data;
    const purchase = { ticketCount, isWaiting, knownOrderIds };
    const { order, isFromElsewhere } = await this.order.place(purchase);
    // The person may have left this page for the campaign or the wallet.
    this.tellChanges(data);
    const isPaid = order.status === OrderStatus.pay;
    // A page that shows an order asks for no people and answers.
    const isAsTapped = !data.order && order.ticketCount === ticketCount;
    // An order from elsewhere has the people and answers that were chosen there, unless it is paid here as it was tapped.
    if (!isFromElsewhere || (!isPaid && isAsTapped)) this.sendDetails(order);
    if (isPaid) {
      const success = isWaiting ? '已加入候补' : '购买成功';
      // After a lost answer, the person may have chosen another number of free tickets.
      const isNew = !isFromElsewhere && isAsTapped;
      showTextToast(isNew ? success : '你刚才已经报名了，车票在票夹里');
    }
    return order;
  }

  /** Runs in the background: the payment doesn't wait for it. */
  private sendDetails(order: PlacedOrder): void {
    const { identities, questionnaire } = this.choices;
    // After a lost answer, the person may have chosen more people than the order has tickets.
    const insuredIds = identities.slice(0, order.ticketCount).map(({ id }) => id);
    if (insuredIds.length > 0) void sendInsuredPeople(order.id, insuredIds);
    if (questionnaire) void sendAnswersOfOrder(questionnaire, order);
  }

  /** Leads from a paid order to its ticket. */
  readonly finish = async (): Promise<void> => {
    const { summary, order } = this.viewState.data ?? {};
    if (summary?.questionnaireId && order?.participantId) {
      const { questionnaireId } = summary;
      const { participantId } = order;
      const isDue = await lacksAnswers(questionnaireId, order);
      if (isDue && !this.isDisposed) await openQuestionnaire({ questionnaireId, participantId });
    }
    this.showTickets();
  };

  /** Replaces this page by the wallet, or returns to it, so that back doesn't lead to a paid order. */
  private showTickets(): void {
    const { data } = this.viewState;
    if (!data || this.isDisposed) return;
    if (isOpenedFromWallet()) void navigation.popPagesWithResult();
    else void navigation.replaceLocation(buildRouteLocation(ticketWalletRoute, chooseWallet(data)));
  }

  /** Opens the wallet, where an unpaid order can be cancelled. */
  readonly openWallet = (): Promise<unknown> =>
    isOpenedFromWallet()
      ? navigation.popPagesWithResult()
      : openTicketWallet({ isArchivedTickets: false });

  /** Keeps what the person has chosen. Their answers are kept by the draft. */
  readonly startOver = (): void => {
    const args = { ...this.currentArgs, orderId: undefined, olderOrderIds: undefined };
    void navigation.replaceLocation(buildRouteLocation(placeOrderRoute, args));
  };

  private showOrder(order: PlacedOrder): void {
    const { data } = this.viewState;
    if (data) this.setViewStateSuccess({ ...data, order });
  }

  private tellChanges({ summary }: PlaceOrderData): void {
    tellChange('order', this.order.id ?? '');
    tellChange('campaign', summary.postId);
  }

  /** Says what went wrong. After a refusal, it reloads the places and the order. */
  private async explainFailure(error: unknown): Promise<void> {
    if (error instanceof CodedException && error.code === ErrorCode.network) {
      showTextToast('网络不太好，还没有付款，请再试一次');
      return;
    }
    if (!(error instanceof AppException)) console.error(error);
    showTextToast(describeRpcError(error));
    const { data } = await wrapAsViewState(this.load());
    if (data) this.setViewStateSuccess(data);
  }
}

/** Shows what the organiser has changed since the page was loaded. Returns false if there is nothing to show. */
function showNewTerms(shown: PlaceOrderData, current: PlaceOrderData): boolean {
  const isDue = !current.order || current.order.status === OrderStatus.create;
  const newTerms = isDue && describeNewTerms(shown, current, new Date());
  // Not awaited, so that the window of the payment closes.
  if (newTerms) void showNewTermsDialog(newTerms);
  return Boolean(newTerms);
}

const isOpenedFromWallet = () => navigation.getPages().at(-2)?.route === ticketWalletRoute;

/** The people who were chosen before a reload. If they can't be loaded, the person chooses again. */
async function findChosen({ policyholderList = '' }: PlaceOrderRouteArgs): Promise<IdentityInfo[]> {
  const ids = parseIds(policyholderList);
  if (ids.length === 0) return [];
  const { data } = await wrapAsViewState(listPolicyholders());
  return data?.filter(({ id }) => ids.includes(id)) ?? [];
}

/** If the order that has taken the answers was cancelled, the next one gets them without another question. */
async function takeBackAnswers(draft: AnswerDraft): Promise<void> {
  const { questionnaire, takenBy } = (await draft.read()) ?? {};
  if (!questionnaire || !takenBy) return;
  const { data: order } = await wrapAsViewState(loadOrder(takenBy.id));
  if (order?.status !== OrderStatus.cancel) return;
  // Corrections for the cancelled order are newer, if they haven't arrived.
  const corrected = await new AnswerDraft(questionnaire.id, takenBy.participantId).read();
  // The person may have begun to correct them here meanwhile.
  const taken = await draft.read();
  if (!taken?.takenBy) return;
  await draft.keep(corrected ?? { questionnaire: taken.questionnaire, isSubmitted: true });
}

async function sendInsuredPeople(orderId: string, identityInfoIds: string[]): Promise<void> {
  const request = { orderId, identityInfoIds };
  const options = { timeoutMs: onceOnlyTimeoutMs };
  await sendInBackground(
    () => peltraClient().callBindIdentityInfoIdsToOrder(request, options),
    '报名人信息没有提交成功，请在票夹里领取保障',
  );
  // A free ticket is already in the wallet, shown without its insurance.
  tellChange('order', orderId);
}
