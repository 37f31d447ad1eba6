/*
 * Shows what a club can withdraw above the paged list of its withdrawals. The balance comes from
 * the page's arguments if they have one, and is otherwise loaded by a component of its own. Both
 * loads use a repository for the club in the arguments, but they have separate models, so a
 * balance that fails to load doesn't take the records with it.
 */
import type { PageProps } from '#/navigation/routeDef';
import type { QueryApplyListResponse_ApplyInfo } from '#/proto/gen/peltra/merchant_pb';
import { Page } from '#/widgets/controls/Page';
import { readTime } from '#/widgets/format/dateTime';
import { formatPrice } from '#/widgets/format/price';
import type { RowProps } from '#/widgets/list/ItemList';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import type { SettleDetailPageArgs } from '../routes';
import { SettleRecordsViewModel, TotalStatsViewModel } from '../shared/merchantModels';
import { Amount } from './Amount';
import { formatRecordTime } from './incomeTexts';
import { LoadFailure } from './LoadFailure';
import { merchantRepositoryFor } from './merchantRepositoryFor';
import styles from './settleDetail.module.css';

/** The withdrawals of a club, newest first. */
export default function SettleDetailPage({ args }: PageProps<SettleDetailPageArgs>) {
  const records = usePageViewModel(
    () => new SettleRecordsViewModel(merchantRepositoryFor(args.clubId)),
  );
  // The amount is a text, so "0.00" counts as known and is shown; only an empty one leads to a
  // load. `Balance` is a separate component because its hook can't be called conditionally in
  // here.
  return (
    <Page title="提现记录">
      <section className={styles.balance} aria-label="当前可提现金额">
        当前可提现金额
        {args.amount ? (
          <Amount value={args.amount} size="page" />
        ) : (
          <Balance clubId={args.clubId} />
        )}
      </section>
      <PagedItemList
        className={styles.records}
        model={records}
        row={SettleRecordRow}
        getKey={findRecordKey}
        gap={12}
        loading={<RecordsSkeleton />}
        empty={<EmptyStateView title="还没有提现记录" message="快去提一笔吧～" />}
      />
    </Page>
  );
}

/** Loads the balance when the URL has none. */
function Balance({ clubId }: { clubId: string }) {
  const model = usePageViewModel(() => new TotalStatsViewModel(merchantRepositoryFor(clubId)));
  const { state, data } = model.viewState;
  // A failure is handled before the amount, so that '--' is left for a balance that is still on
  // its way.
  if (state === 'failed')
    return <LoadFailure text="余额没有读取到" onRetry={model.reloadViewState} />;
  return <Amount value={data ? formatPrice(data.settleBalance) : '--'} size="page" />;
}

/**
 * The key is made of the time, the amount and the card number together. A missing part leaves an
 * empty place between the commas, as in "1700000000,0,50.00," for a record without a card number.
 */
const findRecordKey = ({ createdTime, amt, bankNo }: QueryApplyListResponse_ApplyInfo) =>
  [createdTime?.seconds, createdTime?.nanos, amt?.value, bankNo].join();

/**
 * Shows the last four digits of the card number at most, and no brackets when there is none. React
 * writes `data-failed` as "true" or "false", so styles have to match its value and not just its
 * presence.
 */
function SettleRecordRow({ item }: RowProps<QueryApplyListResponse_ApplyInfo>) {
  const { amt, bankNo, createdTime, success } = item;
  const time = readTime(createdTime);
  return (
    <div className={styles.record}>
      <strong>提现到银行卡{bankNo && <span>{`(尾号${bankNo.slice(-4)})`}</span>}</strong>
      <Amount value={formatPrice(amt)} sign="-" />
      <small>{time && formatRecordTime(time)}</small>
      <small data-failed={!success}>{success ? '提现成功' : '提现失败'}</small>
    </div>
  );
}

function RecordsSkeleton() {
  return (
    <Skeleton className={styles.records} count={6} gap={12}>
      <div className={styles.record}>
        <SkeletonText width={160} />
        <SkeletonText width={72} />
        <SkeletonText width={90} />
        <SkeletonText width={48} />
      </div>
    </Skeleton>
  );
}
