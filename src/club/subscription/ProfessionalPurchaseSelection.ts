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
  /** The end of the current professional edition in milliseconds; undefined if there is none or it is unknown. */
  endsAt: number | undefined;
  plans: readonly Plan[];
}

/** The plans for one club and the user's selection. Each page that sells them has its own. */
export class ProfessionalPurchaseSelection extends PagedListViewModel<ProfessionalOffer> {
  selectedIndex = 0;
  agreed = false;

  /** An empty id means the club that is current during the load. */
  constructor(private readonly clubId: string) {
    super();
  }

  get selectedPlan(): Plan | undefined {
    return this.viewState.data?.plans[this.selectedIndex];
  }

  /** The plans can be bought even if the current status fails to load. */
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

  /** Resolves with true if the club got or renewed its edition. Call it directly in the tap. */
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
      return await purchaseProfessionalPlan(data.clubId, plan, method, () => this.isDisposed);
    } catch (error) {
      explainPaymentFailure(error);
      return false;
    }
  };
}

/** Check the payment before and after: the user's answer may be wrong, and the backend may know of it late. */
async function purchaseProfessionalPlan(
  clubId: string,
  plan: Plan,
  method: PayMethod,
  hasLeft: () => boolean,
): Promise<boolean> {
  const orders = new PlanOrders(clubId);
  let isPaid = false;
  const prepare = async () => {
    isPaid = await orders.checkPaid();
    const payment = isPaid ? undefined : await orders.findOrCreate(plan);
    return hasLeft() ? undefined : payment;
  };
  const hasPaid = await payOrder(method, prepare, paymentQuestion);
  if (hasPaid !== undefined) isPaid = await orders.checkPaid();
  if (hasPaid && !isPaid) showTextToast('还没有收到付款，请稍后再看');
  return isPaid;
}
