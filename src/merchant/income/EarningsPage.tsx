/*
 * Puts together the earnings of one club: an optional upgrade offer, the balance card, and the
 * income of a month with its campaigns. A single view model is shared by these parts; the header
 * and the list get its month model, so they show the same month.
 */
import { UpgradeBanner } from '#/club/shared/UpgradeBanner';
import { useRefreshOnReturn } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import { Page } from '#/widgets/controls/Page';
import { usePageViewModel, useRefreshAfterChange } from '#/widgets/viewModel/hooks';
import { EarningsOverviewCard } from './EarningsOverviewCard';
import { EarningsViewModel } from './EarningsViewModel';
import styles from './earnings.module.css';
import { MonthCampaignList, MonthIncomeHeader } from './MonthIncome';
import { merchantRepositoryFor } from './merchantRepositoryFor';

/** The income of a club by month, and the way to withdraw it. */
export default function EarningsPage({ args }: PageProps<{ clubId: string }>) {
  const model = usePageViewModel(() => new EarningsViewModel(merchantRepositoryFor(args.clubId)));
  // The user may have bought the professional edition meanwhile.
  useRefreshAfterChange('club', model.checkUpgrade, model.isUpgradeOffered);
  // Coming back to the page reads the balance and the month again, except during a withdrawal,
  // when the model skips it to keep the amount.
  useRefreshOnReturn(model.refreshQuietly);
  return (
    <Page title="我赚到的" className={styles.page}>
      {model.isUpgradeOffered && (
        <UpgradeBanner
          className={styles.upgrade}
          clubId={model.clubId}
          onClose={model.dismissUpgrade}
        />
      )}
      <EarningsOverviewCard model={model} />
      <MonthIncomeHeader model={model.month} />
      <MonthCampaignList model={model.month} clubId={model.clubId} />
    </Page>
  );
}
