/*
 * Shows the balance that can be withdrawn, the sums of income and expenditure, and the ways to the
 * withdrawal sheet and the past withdrawals. The card follows the totals model, while the balance
 * is read through the earnings model, which formats it from those same totals. The button for the
 * records stays outside the loading state, so it works before the totals have arrived or when they
 * fail. A retry goes through the balance check, which also settles a withdrawal that is still
 * without an answer.
 */
import { useMemo } from 'react';
import type { OperateStatsTotalResponse } from '#/proto/gen/peltra/merchant_pb';
import { PillButton } from '#/widgets/controls/PillButton';
import { DateDisplayFormat, formatDateWithPattern } from '#/widgets/format/dateTime';
import { formatPrice } from '#/widgets/format/price';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { useViewModel } from '#/widgets/viewModel/hooks';
import { ViewStateView } from '#/widgets/viewModel/ViewModelHost';
import { openSettleDetail } from '../routes';
import { Amount } from './Amount';
import type { EarningsViewModel } from './EarningsViewModel';
import styles from './earnings.module.css';
import { LoadFailure } from './LoadFailure';
import { parseFen } from './withdrawAmount';
import { openWithdrawSheet } from './withdrawSheet';

/** The balance and the total income. */
export function EarningsOverviewCard({ model }: { model: EarningsViewModel }) {
  // Subscribes to the totals, not to the whole earnings model: a new balance arrives as a new
  // state of the totals.
  const { viewState } = useViewModel(model.totals);
  return (
    <section className={styles.overview} aria-label="收入总览">
      <button
        type="button"
        className={styles.records}
        onClick={() => openSettleDetail({ amount: model.balance ?? '', clubId: model.clubId })}
      >
        提现记录
      </button>
      <ViewStateView
        viewState={viewState}
        loading={<OverviewSkeleton />}
        error={<LoadFailure text="收入没有读取到" onRetry={model.readBalance} />}
      >
        {(totals) => <Totals totals={totals} model={model} />}
      </ViewStateView>
    </section>
  );
}

interface TotalsProps {
  totals: OperateStatsTotalResponse;
  model: EarningsViewModel;
}

function Totals({ totals, model }: TotalsProps) {
  const { summaryIncome, summaryExpenditure } = totals;
  const balance = model.balance ?? '';
  // True for a zero balance as well as for one that can't be parsed, such as the empty text. Both
  // disable the button and change its label.
  const isEmpty = !parseFen(balance);
  return (
    <>
      <UpdateTime totals={totals} />
      <div className={styles.balance}>
        <Amount value={balance} size="card" />
        <small>当前可提现金额</small>
        <PillButton
          size="small"
          tone="dark"
          disabled={isEmpty}
          onClick={() => openWithdrawSheet(model)}
        >
          {isEmpty ? '暂无可提现' : '立即提现'}
        </PillButton>
      </div>
      <dl className={styles.sums}>
        <dt>活动总收入</dt>
        <dd>{formatPrice(summaryIncome)}</dd>
        <dt>活动记账支出</dt>
        <dd>{formatPrice(summaryExpenditure)}</dd>
      </dl>
    </>
  );
}

/** The time when the amounts were loaded. */
function UpdateTime({ totals }: { totals: OperateStatsTotalResponse }) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: other amounts were read at another time
  const readAt = useMemo(() => new Date(), [totals]);
  // The time belongs to the totals object: drawing the card again with the same object keeps it,
  // and new totals renew it.
  const day = formatDateWithPattern(readAt, DateDisplayFormat.dayLong);
  const time = formatDateWithPattern(readAt, DateDisplayFormat.hourOnly);
  return (
    <p className={styles.updated}>
      收入金额更新于 {day} {time}
    </p>
  );
}

function OverviewSkeleton() {
  return (
    <Skeleton className={styles.overviewSkeleton}>
      <SkeletonText width={150} />
      <SkeletonText width={120} />
      <SkeletonText width={84} />
    </Skeleton>
  );
}
