/*
 * Loads the insurance of a ticket through the view model and shows it on a card with the insured
 * or proposed person. The card's buttons lead back to the model: one claims for the proposed
 * person, the other opens a sheet whose document goes to `insure`. The model's state also drives
 * two guards against going back, one while the insurance can still be claimed and one while a
 * claim is running.
 */
import { Plus } from 'lucide-react';
import { useBackGuard, useClosePage, useLeavePage } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import { tellChange } from '#/services/changes';
import closeUrl from '#/widgets/assets/ic_close_white.svg';
import { IconButton } from '#/widgets/controls/IconButton';
import { PillButton } from '#/widgets/controls/PillButton';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { tellStillSending } from '#/widgets/dialog/useUnsavedGuard';
import { AppImage } from '#/widgets/image/AppImage';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import type { InsuranceRouteArgs } from '../routes';
import { type Insurance, InsuranceViewModel } from './InsuranceViewModel';
import type { IdentityDocument } from './identityInput';
import { showClaimantSheet } from './identitySheets';
import styles from './insurance.module.css';

/** A card above the tickets, where the user claims the insurance of one ticket. */
export default function InsurancePage({ args }: PageProps<InsuranceRouteArgs>) {
  const { campaignID, participateID } = args;
  const model = usePageViewModel(() => new InsuranceViewModel(campaignID, participateID));
  const close = useClosePage();
  const leave = useLeavePage();
  // False while nothing is loaded and once there is a policy, so the question about the unclaimed
  // insurance doesn't come up then.
  const isClaimable = model.viewState.data?.isClaimable ?? false;

  // Choosing to claim only keeps the page open. The claim itself still needs the button on the
  // card.
  async function askToClaim() {
    const answer = await showConfirmDialog('确定不领取运动保障吗?', {
      message: '运动有风险，请及时领取保障！',
      cancelText: '暂不领取',
      confirmText: '领取保障',
    });
    // 'right' stands for the confirming button. Any other answer closes the page.
    if (answer !== 'right') await close();
  }
  useBackGuard(askToClaim, isClaimable);
  // Stay on the page during the claim: another ticket would propose the same person.
  useBackGuard(tellStillSending, model.isClaiming);

  // `claim` receives the insurance that the card shows, so the request names the person whom the
  // user has seen.
  return (
    <div className={styles.stage} role="dialog" aria-modal="true" aria-label="运动保障">
      <div className={styles.card}>
        <ViewModelHost model={model}>
          {(insurance) => (
            <InsuranceInfoCard
              insurance={insurance}
              onClaim={() => model.claim(insurance)}
              onInsure={(document) => model.insure(document)}
            />
          )}
        </ViewModelHost>
      </div>
      <IconButton src={closeUrl} name="关闭" onClick={leave} />
    </div>
  );
}

interface InsuranceInfoCardProps {
  insurance: Insurance;
  onClaim: () => Promise<void>;
  /**
   * Rejects if the backend refuses the document, or if after another failure the policy number is
   * still the same.
   */
  onInsure: (document: IdentityDocument) => Promise<void>;
}

/**
 * The claim area appears with a policy or while a claim is possible. A policy whose person
 * couldn't be queried still offers the change of identity, with an empty name. The claim button
 * looks idle unless there is a person and no policy, but it stays clickable: `claim` then explains
 * in a toast what stands in the way.
 */
function InsuranceInfoCard({ insurance, onClaim, onInsure }: InsuranceInfoCardProps) {
  const { plan, policy, isClaimable, claimant, orderId } = insurance;
  const close = useClosePage();

  // Serves both the first entry and a later correction. The change of the order is announced
  // before the page closes.
  async function writeDown() {
    await showClaimantSheet(onInsure);
    tellChange('order', orderId);
    await close();
  }

  return (
    <>
      <AppImage className={styles.picture} src={plan.receivePicUrl} fit="fill" />
      {policy || isClaimable ? (
        <div className={styles.claim}>
          {claimant || policy ? (
            <p className={styles.claimant}>
              <span>{`信息：${claimant?.name ?? ''}`}</span>
              <button type="button" onClick={writeDown}>
                修改身份信息
              </button>
            </p>
          ) : (
            <button type="button" className={styles.add} onClick={writeDown}>
              <Plus size={20} aria-hidden />
              新增领取人
            </button>
          )}
          <PillButton
            className={`${styles.button} ${claimant && !policy ? '' : styles.idle}`}
            size="medium"
            tone="dark"
            onClick={onClaim}
          >
            领取保障
          </PillButton>
        </div>
      ) : (
        <p className={`${styles.claim} ${styles.tooLate}`}>这张票现在不能领取保障</p>
      )}
    </>
  );
}
