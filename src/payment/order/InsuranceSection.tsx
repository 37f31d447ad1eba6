/*
 * Lists the people chosen for the insurance, each as a button that drops them, and leads to the
 * page where others are chosen and to the insurance plan. It keeps no state: the parent owns
 * `identities`, and each change goes up as a whole new list. The page of people can answer the
 * waiting `choose` or come in through `useLateResult`, and both ways end in `accept`.
 */
import { UserRoundCheck, UserRoundPlus } from 'lucide-react';
import type { ReactNode } from 'react';
import { useLateResult } from '#/navigation/pageHooks';
import type { IdentityInfo } from '#/proto/gen/peltra/identity_pb';
import onUrl from '#/widgets/assets/checkbox_on.svg';
import { AssetIcon } from '#/widgets/controls/AssetIcon';
import { PillButton } from '#/widgets/controls/PillButton';
import { showTextToast } from '#/widgets/toast/toasts';
import { showInsurancePlanSheet } from '../insurance/insurancePlanSheet';
import { openPolicyholderList, policyholderListRoute } from '../routes';
import { formatDocument } from '../shared/formatDocument';
import { operatorName } from '../shared/operator';
import styles from './placeOrder.module.css';
import { SectionHeader } from './SectionHeader';

interface InsuranceSectionProps {
  campaignId: string;
  identities: readonly IdentityInfo[];
  label: ReactNode;
  /**
   * Gets the complete selection, not the difference: dropping one of three people passes the other
   * two.
   */
  onChange: (identities: readonly IdentityInfo[]) => void;
}

/** The people to insure, and the terms of the insurance. */
export function InsuranceSection({
  campaignId,
  identities,
  label,
  onChange,
}: InsuranceSectionProps) {
  // The new list replaces the earlier selection, so it must also contain the people who stay
  // chosen.
  function accept(chosen: readonly IdentityInfo[]) {
    onChange(chosen);
    // Somebody who has only added people may think that they are insured.
    if (chosen.length === 0) showTextToast('还没有勾选报名人');
  }
  async function choose() {
    const chosen = await openPolicyholderList(identities.map(({ id }) => id));
    // Without a result, the selection stays as it was. An empty list is truthy and does get
    // through: it clears the selection and shows the toast.
    if (chosen) accept(chosen);
  }
  useLateResult<readonly IdentityInfo[]>(policyholderListRoute, accept);

  return (
    <section className={styles.insurance}>
      <SectionHeader icon={<UserRoundCheck size={20} />} title="报名信息">
        <small>（已选{identities.length}人）</small>
        {label}
      </SectionHeader>
      <p className={styles.insuranceTerms}>
        已为你赠送意外伤害保险，勾选即同意{operatorName}为你投保，请您重点阅读并知晓
        <button type="button" onClick={() => showInsurancePlanSheet(campaignId)}>
          《保险方案》
        </button>
      </p>
      {identities.map((identity) => (
        <button
          key={identity.id}
          type="button"
          className={styles.identity}
          aria-label={`不选${identity.name}`}
          onClick={() => onChange(identities.filter(({ id }) => id !== identity.id))}
        >
          <span>
            <strong>{identity.name}</strong>
            <span>{formatDocument(identity)}</span>
          </span>
          <AssetIcon src={onUrl} size={20} />
        </button>
      ))}
      <PillButton size="small" className={styles.choosePeople} onClick={choose}>
        <UserRoundPlus size={16} />
        选择报名人
      </PillButton>
    </section>
  );
}
