/*
 * Opens a bottom sheet that sells the plans of one club. The carousel, the agreement row and the
 * button share one selection object, so the button buys what was picked in the others. After a
 * purchase a toast appears and the sheet is answered, which gives the caller its result.
 */
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { showTitledBottomSheet } from '#/widgets/sheet/bottomSheet';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { BuyButton } from './BuyButton';
import { PlanCarousel } from './PlanCarousel';
import { ProfessionalAgreementRow } from './ProfessionalAgreementRow';
import { ProfessionalPrivilegeGrid } from './ProfessionalPrivilegeGrid';
import { ProfessionalPurchaseSelection } from './ProfessionalPurchaseSelection';
import styles from './purchase.module.css';
import { tellPurchase } from './tellPurchase';

export const showUpgradeProfessionalSheet = (clubId: string) =>
  showTitledBottomSheet<'professional'>(
    '开通专业版',
    448,
    <UpgradeProfessionalSheet clubId={clubId} />,
  );

/** Sells the professional edition where something is locked. Resolves with `professional` after a purchase. */
function UpgradeProfessionalSheet({ clubId }: { clubId: string }) {
  // An empty id is replaced as the selection is created. Left empty, it would be read only after
  // the load has refreshed the staff clubs.
  const selection = usePageViewModel(
    () => new ProfessionalPurchaseSelection(clubId || getService(UserStateService).currentClubId),
  );
  const answer = useAnswer<'professional'>();

  async function buy() {
    // Nothing is awaited before this call, because it must start directly in the tap. False also
    // covers an unticked agreement or a cancelled method; the sheet then isn't answered, so the
    // user can try again.
    if (!(await selection.startProfessionalPurchase())) return;
    tellPurchase(selection);
    answer('professional');
  }

  return (
    <div className={styles.upgrade}>
      <ProfessionalPrivilegeGrid isOneRow />
      <PlanCarousel selection={selection} />
      <div className={styles.upgradeEnd}>
        <ProfessionalAgreementRow selection={selection} />
        <BuyButton disabled={!selection.selectedPlan} onClick={buy}>
          升级专业版
        </BuyButton>
      </div>
    </div>
  );
}
