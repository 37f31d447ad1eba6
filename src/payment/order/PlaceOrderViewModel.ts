import { peltraClient, questionnaireClient } from '#/data/clients';
import { AppException, CodedException, ErrorCode, isRefusal } from '#/data/errors';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { wrapAsViewState } from '#/data/viewState';
import { navigation } from '#/navigation/navigator';
import { buildRouteLocation } from '#/navigation/routeDef';
import { extendTap } from '#/navigation/strayTaps';
import { confirmWaiting } from '#/post/shared/confirmWaiting';
import type { IdentityInfo } from '#/proto/gen/peltra/identity_pb';
import { openQuestionnaire } from '#/questionnaire/routes';
import { AnswerDraft } from '#/questionnaire/shared/AnswerDraft';
import { sendAnswersOfOrder } from '#/questionnaire/shared/sendAnswers';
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
  findLostOrder,
  type LoadedGroup,
  listOwnStatuses,
  loadPlaceOrderData,
  type OrderCampaignSummary,
  type PlaceOrderData,
  summariseGroup,
} from './placeOrderData';

const paymentQuestion = {
  title: '支付结果',
  message: '是否支付成功',
  cancelText: '支付失败',
  confirmText: '支付成功',
};

export class PlaceOrderViewModel extends PagedListViewModel<PlaceOrderData> {
  choices: OrderChoices = {
    ticketCount: 1,
    payMethod: 'wechat',
    hasConsented: false,
    identities: [],
  };
  private orderId: string | undefined;
  /** The ids before the first attempt to order. A newer one comes from an attempt, even if its response was lost. */
  private olderOrderIds: readonly string[] | undefined;
  /** True until the insured people and the answers are sent with the new order. */
  private needsDetails = false;
  /** The order if it needs no payment. It isn't read again: the backend may still call it unpaid for a moment. */
  private settledOrder: PlacedOrder | undefined;
  /** True if another tab or phone has made the order since this page was loaded. */
  private isFromElsewhere = false;
  /** True if the person has agreed to the waiting list, by opening the page for it or when the last place went. */
  private hasAcceptedWaiting: boolean | undefined;
  private hasSentAnswers = false;

  constructor(
    private readonly args: PlaceOrderRouteArgs,
    private readonly seen: LoadedGroup | undefined,
  ) {
    super();
    this.orderId = args.orderId;
    this.choices.ticketCount = args.ticketCount ?? 1;
    this.olderOrderIds = args.olderOrderIds ? parseIds(args.olderOrderIds) : undefined;
    // After a reload during the order, the insured people and the answers are still to be sent.
    this.needsDetails = this.olderOrderIds !== undefined;
  }

  /** With the order and the choices: after a reload, the page must not offer to buy again, nor ask again. */
  get currentArgs(): PlaceOrderRouteArgs {
    const { data } = this.viewState;
    if (!data) return this.args;
    const ids = this.choices.identities.map(({ id }) => id);
    const count = countTickets(data, this.choices);
    return {
      ...this.args,
      orderId: this.orderId,
      policyholderList: ids.length > 0 ? JSON.stringify(ids) : undefined,
      ticketCount: count > 1 ? count : undefined,
      olderOrderIds: this.needsDetails ? JSON.stringify(this.olderOrderIds) : undefined,
    };
  }

  /** The button that orders appears under the finger that has opened the page: an impatient second tap must not order. */
  override onStart(): void {
    const endTap = extendTap();
    void this.reloadViewState().then(endTap);
  }

  protected async load(): Promise<PlaceOrderData> {
    const data = await loadPlaceOrderData({ ...this.args, orderId: this.orderId });
    this.orderId ??= data.order?.id;
    this.hasAcceptedWaiting ??= data.isWaiting;
    this.choices.questionnaire ??= await findSubmittedAnswers(data);
    if (!this.viewState.data) this.choices.identities = await findChosen(this.args);
    return data;
  }

  override setViewStateSuccess(data: PlaceOrderData): void {
    const isFirst = !this.viewState.data;
    super.setViewStateSuccess(data);
    // The organiser may have changed the terms while the person was reading the campaign's page. An order has its own.
    if (!isFirst || !this.seen || data.order) return;
    const summary = { ...data.summary, ...summariseGroup(this.seen) };
    showNewTerms({ ...data, summary }, data);
  }

  readonly choose = (choices: Partial<OrderChoices>): void => {
    this.choices = { ...this.choices, ...choices };
    this.notify();
  };

  /** Creates the order if there is none, and pays it. Must run during the tap itself. */
  readonly confirm = async (): Promise<void> => {
    const { data } = this.viewState;
    // These stand on the button that was tapped. They can change before the order is sent.
    const { choices } = this;
    if (!data) return;
    const missing = findMissing(data, choices);
    if (missing) return showTextToast(missing);
    if (data.isWaiting && !this.hasAcceptedWaiting) {
      this.hasAcceptedWaiting = await confirmWaiting();
      if (!this.hasAcceptedWaiting) return;
    }
    try {
      await this.pay(data, choices);
    } catch (error) {
      await this.explainFailure(error);
    }
  };

  /** Replaces this page by the wallet, or returns to it, so that back doesn't lead to a paid order. */
  readonly showTickets = (): void => {
    const { data } = this.viewState;
    if (!data || this.isDisposed) return;
    if (isOpenedFromWallet()) void navigation.popPagesWithResult();
    else void navigation.replaceLocation(buildRouteLocation(ticketWalletRoute, chooseWallet(data)));
  };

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

  private async pay(data: PlaceOrderData, choices: OrderChoices): Promise<void> {
    const prepare = () => this.preparePayment(data, choices);
    const isFree = computeAmount(data, choices) === 0 && !data.order;
    let hasPaid: boolean | undefined;
    try {
      // Without an open order, somebody who left now would see no sign of the ticket, and could order another one.
      const isDue = !isFree || (await this.whileSubmitting(prepare()));
      if (isDue) hasPaid = await payOrder(choices.payMethod, prepare, paymentQuestion);
      if (hasPaid !== undefined) {
        await this.refreshOrder().catch(() => console.debug('the order could not be read again'));
      }
    } finally {
      this.tellChanges(data);
    }
    // The person may report a successful payment as failed, and the backend may not know of a payment yet.
    const { order } = this.viewState.data ?? {};
    const isPaid =
      order?.status === OrderStatus.pay || (hasPaid && order?.status === OrderStatus.create);
    if (order && isPaid) await this.finish(data.summary, order);
  }

  /** Returns undefined if the amount or the terms have changed: the person pays only for what the page has shown. */
  private async preparePayment(
    data: PlaceOrderData,
    choices: OrderChoices,
  ): Promise<DuePayment | undefined> {
    const current = await loadPlaceOrderData({ ...this.args, orderId: this.orderId });
    // A person who has left the page meanwhile doesn't want the order any more.
    if (this.isDisposed) return undefined;
    this.setViewStateSuccess(current);
    if (showNewTerms(data, current)) return undefined;
    if (!this.orderId) {
      // Set before the order: after a lost answer, a refresh of the page may find it.
      this.needsDetails = true;
      try {
        this.orderId = await this.placeOrder(data, choices);
      } finally {
        // The person may have left this page for the campaign or the wallet.
        this.tellChanges(data);
      }
    }
    const order = await this.refreshOrder();
    if (this.needsDetails) {
      this.needsDetails = false;
      const isPaid = order.status === OrderStatus.pay;
      if (isPaid && this.isFromElsewhere) {
        showTextToast('你刚才已经报名了，车票在票夹里');
        return undefined;
      }
      // Names and answers that were corrected while the app was loading count, if they suit the ordered tickets.
      const corrected = { ...this.choices, ticketCount: choices.ticketCount };
      this.sendDetails(order, findMissing(data, corrected) ? choices : corrected);
      if (isPaid) showTextToast(data.isWaiting ? '已加入候补' : '购买成功');
    }
    if (order.status !== OrderStatus.create || this.isDisposed) return undefined;
    if (order.totalPrice !== computeAmount(data, choices)) {
      showTextToast('金额有变化，请确认后再支付');
      return undefined;
    }
    const { organiserName } = data.summary;
    return { orderId: order.id, amount: order.totalPrice, recipientName: organiserName };
  }

  private tellChanges({ summary }: PlaceOrderData): void {
    tellChange('order', this.orderId ?? '');
    tellChange('campaign', summary.postId);
  }

  /**
   * A request for an order has no id. So this looks for an order of an earlier request, or of another tab, before it
   * sends one and after a failure.
   */
  private async placeOrder(data: PlaceOrderData, choices: OrderChoices): Promise<string> {
    const { campaignId } = data.summary;
    const isRepeated = this.olderOrderIds !== undefined;
    const olderIds = this.olderOrderIds ?? data.knownOrderIds;
    const findLost = async () => {
      const lostId = findLostOrder(await listOwnStatuses(campaignId), olderIds);
      return lostId && (await isOwnOrder(lostId)) ? lostId : undefined;
    };
    const lostId = await findLost();
    this.olderOrderIds = olderIds;
    // Writes them to the address, for a reload before the answer.
    this.notify();
    if (lostId) {
      this.isFromElsewhere = !isRepeated;
      return lostId;
    }

    const count = countTickets(data, choices);
    try {
      const request = {
        campaignId,
        payTypeInt: 1,
        ticket: { campaignId, count, autoDeliverToBuyer: false },
        isOverbook: data.isWaiting,
      };
      const { orderId, participantId, skipPay } = await peltraClient().callJoinCampaign(request, {
        timeoutMs: onceOnlyTimeoutMs,
      });
      if (skipPay) {
        this.settledOrder = {
          id: orderId,
          status: OrderStatus.pay,
          ticketCount: count,
          totalPrice: 0,
          participantId,
        };
      }
      return orderId;
    } catch (error) {
      const foundId = await findLost();
      if (foundId) return foundId;
      throw error;
    }
  }

  private async refreshOrder(): Promise<PlacedOrder> {
    const order = this.settledOrder ?? (await loadOrder(this.orderId ?? ''));
    const { data } = this.viewState;
    if (data) this.setViewStateSuccess({ ...data, order });
    return order;
  }

  /** Runs in the background: the payment doesn't wait for it. */
  private sendDetails(
    { id: orderId, participantId }: PlacedOrder,
    { identities, questionnaire }: OrderChoices,
  ): void {
    if (identities.length > 0) {
      void sendInsuredPeople(
        orderId,
        identities.map(({ id }) => id),
      );
    }
    if (questionnaire) {
      this.hasSentAnswers = true;
      void sendAnswersOfOrder(questionnaire, participantId);
    }
  }

  private async finish(
    { questionnaireId }: OrderCampaignSummary,
    order: PlacedOrder,
  ): Promise<void> {
    const { participantId } = order;
    if (questionnaireId) void new AnswerDraft(questionnaireId, '').forget();
    if (questionnaireId && participantId && !(await this.hasAnswered(questionnaireId, order))) {
      if (!this.isDisposed) await openQuestionnaire({ questionnaireId, participantId });
    }
    this.showTickets();
  }

  /** Also finds answers that were sent before the app was closed. */
  private async hasAnswered(
    questionnaireId: string,
    { participantId }: PlacedOrder,
  ): Promise<boolean> {
    if (this.hasSentAnswers) return true;
    const choice = { case: 'participantView' as const, value: { participantId } };
    const { data } = await wrapAsViewState(
      questionnaireClient().callGetQuestionnaire({ questionnaireId, choice }),
    );
    return data?.isFilled ?? false;
  }

  /** Says what went wrong. After a refusal, it reloads the places and the order. */
  private async explainFailure(error: unknown): Promise<void> {
    if (error instanceof CodedException && error.code === ErrorCode.network) {
      showTextToast('网络不太好，还没有付款，请再试一次');
      return;
    }
    if (!(error instanceof AppException)) console.error(error);
    showTextToast(error instanceof AppException ? error.message : '出错啦, 请重试');
    const { data } = await wrapAsViewState(this.load());
    if (data) this.setViewStateSuccess(data);
  }
}

/** False for a ticket from a friend: it belongs to the friend's order, which only the friend may read. */
const isOwnOrder = (orderId: string): Promise<boolean> =>
  loadOrder(orderId).then(
    () => true,
    (error) => {
      if (isRefusal(error)) return false;
      throw error;
    },
  );

/** Shows what the organiser has changed since the page was loaded. Returns false if there is nothing to show. */
function showNewTerms(shown: PlaceOrderData, current: PlaceOrderData): boolean {
  const isDue = !current.order || current.order.status === OrderStatus.create;
  const newTerms = isDue && describeNewTerms(shown, current, new Date());
  // Not awaited, so that the window of the payment closes.
  if (newTerms) void showNewTermsDialog(newTerms);
  return Boolean(newTerms);
}

const isOpenedFromWallet = () => navigation.getPages().at(-2)?.route === ticketWalletRoute;

/** Answers that were submitted before the phone closed the page. A paid order has used them up. */
async function findSubmittedAnswers({ summary, order }: PlaceOrderData) {
  if (!summary.questionnaireId) return undefined;
  const draft = new AnswerDraft(summary.questionnaireId, '');
  if (order?.status === OrderStatus.pay) await draft.forget();
  const kept = await draft.read();
  return kept?.isSubmitted ? kept.questionnaire : undefined;
}

/** The people who were chosen before a reload. If they can't be loaded, the person chooses again. */
async function findChosen({ policyholderList = '' }: PlaceOrderRouteArgs): Promise<IdentityInfo[]> {
  const ids = parseIds(policyholderList);
  if (ids.length === 0) return [];
  const { data } = await wrapAsViewState(listPolicyholders());
  return data?.filter(({ id }) => ids.includes(id)) ?? [];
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
