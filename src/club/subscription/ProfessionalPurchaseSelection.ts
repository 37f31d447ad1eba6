import { clubSubscriptionClient } from '#/data/clients';
import {
  explainPaymentFailure,
  type PayMethod,
  paymentQuestion,
  payOrder,
} from '#/payment/shared/payOrder';
import type { StuffClub } from '#/proto/gen/peltra/club_stuff_pb';
import type { Plan } from '#/proto/gen/subscription_pb';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { showTextToast } from '#/widgets/toast/toasts';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import {
  endOfSubscription,
  fetchSubscriptionStatus,
  isProfessionalAt,
} from '../shared/professionalEdition';
import { showPaymentMethodSheet } from './PaymentMethodSheet';
import { PlanOrders } from './planOrders';

export interface ProfessionalOffer {
  clubId: string;
  club: StuffClub | undefined;
  /** When the edition that the club has now ends; undefined for a club without one. */
  endsAt: number | undefined;
  plans: readonly Plan[];
}

/** What one club is offered, and what the person has chosen of it: one for each page that sells. */
export class ProfessionalPurchaseSelection extends PagedListViewModel<ProfessionalOffer> {
  selectedIndex = 0;
  agreed = false;

  /** Without an id the club is the current one, and stays that. */
  constructor(private readonly clubId: string) {
    super();
  }

  get selectedPlan(): Plan | undefined {
    return this.viewState.data?.plans[this.selectedIndex];
  }

  /** The plans can be bought also when nobody knows how long the present edition runs. */
  protected async load(): Promise<ProfessionalOffer> {
    const userState = getService(UserStateService);
    const clubs = await userState.refreshStaffClubs();
    const clubId = this.clubId || userState.currentClubId;
    const [{ plans }, status] = await Promise.all([
      clubSubscriptionClient().callListPlan({}, { clubId }),
      fetchSubscriptionStatus(clubId).catch(() => undefined),
    ]);
    if (status) await new PlanOrders(clubId).checkPaid(status);
    return {
      clubId,
      club: clubs.data?.find((club) => club.clubId === clubId),
      endsAt:
        status && isProfessionalAt(status, Date.now()) ? endOfSubscription(status) : undefined,
      plans,
    };
  }

  readonly select = (index: number): void => {
    this.selectedIndex = index;
    this.notify();
  };

  readonly agree = (agreed: boolean): void => {
    this.agreed = agreed;
    this.notify();
  };

  /** Answers whether the club has got its edition, or more of it. Runs in the tap itself. */
  readonly startProfessionalPurchase = async (): Promise<boolean> => {
    const { data } = this.viewState;
    const plan = this.selectedPlan;
    if (!data || !plan) return false;
    if (!this.agreed) {
      showTextToast('请勾选协议');
      return false;
    }
    const method = await showPaymentMethodSheet(plan.price);
    if (!method || this.isDisposed) return false;
    try {
      return await purchaseProfessionalPlan(data.clubId, plan, method);
    } catch (error) {
      explainPaymentFailure(error);
      return false;
    }
  };
}

/** The backend may know of a payment that the person takes for failed, or not know of it yet. */
async function purchaseProfessionalPlan(
  clubId: string,
  plan: Plan,
  method: PayMethod,
): Promise<boolean> {
  const orders = new PlanOrders(clubId);
  let isPaid = false;
  const prepare = async () => {
    isPaid = await orders.checkPaid();
    return isPaid ? undefined : orders.findOrCreate(plan);
  };
  const hasPaid = await payOrder(method, prepare, paymentQuestion);
  if (hasPaid !== undefined) isPaid = await orders.checkPaid();
  if (hasPaid && !isPaid) showTextToast('还没有收到付款，请稍后再看');
  return isPaid;
}
