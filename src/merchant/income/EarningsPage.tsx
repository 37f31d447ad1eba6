import type { PageProps } from '#/navigation/routeDef';
import { Page } from '#/widgets/controls/Page';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { EarningsOverview } from './EarningsOverview';
import { EarningsViewModel } from './EarningsViewModel';
import styles from './earnings.module.css';
import { MonthIncome } from './MonthIncome';
import { openBooks } from './openBooks';
import { UpgradeBanner } from './UpgradeBanner';

/** What a club has earned, month by month, and the way to get it paid out. */
export default function EarningsPage({ args }: PageProps<{ clubId: string }>) {
  const model = usePageViewModel(() => new EarningsViewModel(openBooks(args.clubId)));
  return (
    <Page title="我赚到的" className={styles.page}>
      {model.isUpgradeOffered && <UpgradeBanner onClose={model.dismissUpgrade} />}
      <EarningsOverview model={model} />
      <MonthIncome model={model.month} clubId={model.clubId} />
    </Page>
  );
}
