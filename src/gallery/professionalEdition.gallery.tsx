/*
 * Shows the widgets for buying the professional edition without asking a server for plans.
 * SampleSelection replaces the loading step of the real selection model, and the components here
 * pass it a function that decides how loading ends. The remaining examples take plain props.
 */
import { create } from '@bufbuild/protobuf';
import { PictureDialog } from '#/club/shared/PictureDialog';
import expiringUrl from '#/club/subscription/assets/professional_expiring.svg';
import { PaymentMethodSheet } from '#/club/subscription/PaymentMethodSheet';
import { PlanCarousel } from '#/club/subscription/PlanCarousel';
import { ProfessionalAgreementRow } from '#/club/subscription/ProfessionalAgreementRow';
import { ProfessionalPrivilegeGrid } from '#/club/subscription/ProfessionalPrivilegeGrid';
import {
  type ProfessionalOffer,
  ProfessionalPurchaseSelection,
} from '#/club/subscription/ProfessionalPurchaseSelection';
import { PlanSchema } from '#/proto/gen/subscription_pb';
import { usePageViewModel } from '#/widgets/viewModel/hooks';

/**
 * Prices are written as plain strings and wrapped into value messages by the map; the other fields
 * pass through unchanged. The samples cover a price with and without decimals, an empty tagPrice
 * and a duration of 0.
 */
const plans = [
  { id: 'year', title: '年度会员', durationDays: 365, price: '299', tagPrice: '599' },
  { id: 'season', title: '季度会员', durationDays: 90, price: '1099.00', tagPrice: '' },
  { id: 'gift', title: '名字特别特别长的套餐', durationDays: 0, price: '9.9', tagPrice: '19.9' },
].map(({ price, tagPrice, ...plan }) =>
  create(PlanSchema, { ...plan, price: { value: price }, tagPrice: { value: tagPrice } }),
);

class SampleSelection extends ProfessionalPurchaseSelection {
  /**
   * The sample field is assigned after super returns, so load must not be called from the base
   * constructor.
   */
  constructor(private readonly sample: () => Promise<ProfessionalOffer['plans']>) {
    super('');
  }

  /**
   * A rejected sample rejects load too, which is how the failure example reaches the model.
   */
  protected override async load(): Promise<ProfessionalOffer> {
    return { clubId: '', club: undefined, endsAt: undefined, plans: await this.sample() };
  }
}

function Plans({ load }: { load: () => Promise<ProfessionalOffer['plans']> }) {
  const selection = usePageViewModel(() => new SampleSelection(load));
  return <PlanCarousel selection={selection} />;
}

/**
 * The agreement row needs a selection but no plans, so an empty list is enough.
 */
function Agreement() {
  const selection = usePageViewModel(() => new SampleSelection(async () => []));
  return <ProfessionalAgreementRow selection={selection} />;
}

/**
 * The three load functions produce the three states: a promise that never settles keeps it
 * loading, an empty array gives no plans, and a rejection gives the failure. The payment sheet's
 * price is taken from a throwaway plan, which yields a properly typed message.
 */
export const examples = {
  PlanCarousel: <Plans load={async () => plans} />,
  'PlanCarousel while it loads, without plans, after a failure': (
    <>
      <Plans load={() => new Promise(() => {})} />
      <Plans load={async () => []} />
      <Plans load={() => Promise.reject(new Error('offline'))} />
    </>
  ),
  ProfessionalAgreementRow: <Agreement />,
  'ProfessionalPrivilegeGrid, whole and in one row': (
    <>
      <ProfessionalPrivilegeGrid />
      <ProfessionalPrivilegeGrid isOneRow />
    </>
  ),
  PictureDialog: (
    <PictureDialog
      picture={{ url: expiringUrl, width: 295, height: 310 }}
      note={<b>到期时间: 2025-03-05 09:05</b>}
      noteTop={40}
      title="专业版即将到期"
      buttonText="立即续费"
      buttonWidth={253}
      onAccept={() => {}}
      onClose={() => {}}
    />
  ),
  PaymentMethodSheet: (
    <PaymentMethodSheet price={create(PlanSchema, { price: { value: '299' } }).price} />
  ),
};
