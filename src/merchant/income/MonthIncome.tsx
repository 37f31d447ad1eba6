/*
 * Shows one month of a club's income in two parts, a header with the total and a list with a row
 * per campaign, which both take the same model. A month chosen in the picker goes to the model's
 * `selectMonth`, which stores it and starts a reload; the parts take their state from the model
 * through `useViewModel`. The club id travels beside the model, so that a row can open its
 * campaign for the same club.
 */
import { ChevronRight } from 'lucide-react';
import type { OperateStatsForCampaign } from '#/proto/gen/peltra/merchant_pb';
import { formatPrice } from '#/widgets/format/price';
import { ItemList, type RowProps } from '#/widgets/list/ItemList';
import { showDateTimePickerSheet } from '#/widgets/sheet/dateTimePickerSheet';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { ErrorStateView } from '#/widgets/stateViews/ErrorStateView';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { useViewModel } from '#/widgets/viewModel/hooks';
import { ViewStateView } from '#/widgets/viewModel/ViewModelHost';
import { openCampaignStats } from '../routes';
import type { MonthStatsViewModel } from '../shared/merchantModels';
import { Amount } from './Amount';
import { formatCampaignTime, formatMonth } from './incomeTexts';
import styles from './monthIncome.module.css';

/** The selected month and its total income. */
export function MonthIncomeHeader({ model }: { model: MonthStatsViewModel }) {
  // The month comes from the model and not from the loaded answer, so the button can name it while
  // the total is still missing and shows as '--'.
  const { viewState, month } = useViewModel(model);
  const { data } = viewState;
  return (
    <header className={styles.header}>
      <button type="button" className={styles.month} onClick={() => pickMonth(model)}>
        {formatMonth(month, new Date())}
      </button>
      <span>当月总收入：¥ {data ? formatPrice(data.summaryIncome) : '--'}</span>
    </header>
  );
}

/**
 * Takes what it needs out of the model when called, which works because `selectMonth` is an arrow
 * function and keeps its `this`. Without a second argument the picker starts at the model's month.
 */
async function pickMonth(
  { month, selectMonth }: MonthStatsViewModel,
  initialValue = month,
): Promise<void> {
  const options = { confirmText: '确定', initialValue };
  const chosen = await showDateTimePickerSheet('monthYear', '选择时间', options);
  // Without a choice, the month and its loaded data stay as they are.
  if (chosen) await selectMonth(chosen);
}

interface MonthCampaignListProps {
  model: MonthStatsViewModel;
  clubId: string;
}

/** The income of each campaign in the month. */
export function MonthCampaignList({ model, clubId }: MonthCampaignListProps) {
  const { viewState, reloadViewState } = useViewModel(model);
  // A month without campaigns is a successful answer, so the empty case is handled among the
  // loaded items and not as an error.
  return (
    <ViewStateView
      viewState={viewState}
      loading={<CampaignsSkeleton />}
      error={
        <div className={styles.message}>
          <ErrorStateView failure={viewState} onRetry={() => reloadViewState()} />
        </div>
      }
    >
      {({ items }) =>
        items.length === 0 ? (
          <div className={styles.message}>
            <EmptyStateView
              title="这个月还没有活动收入"
              buttonText="看看其他月份"
              // Start with the previous month: in January, the picker has no other month of this year.
              onAction={() => pickMonth(model, monthBefore(model.month))}
            />
          </div>
        ) : (
          <ItemList
            className={styles.campaigns}
            items={items}
            row={MerchantListRow}
            getKey={findCampaignId}
            model={clubId}
            gap={12}
          />
        )
      }
    </ViewStateView>
  );
}

/**
 * Month -1 rolls over into the year before: January 2026 gives 1 December 2025. Leaving out the
 * day means the 1st, so a long month can't spill over, as 31 March would through a 31 February.
 */
const monthBefore = (month: Date) => new Date(month.getFullYear(), month.getMonth() - 1);

const findCampaignId = ({ campaign }: OperateStatsForCampaign) => campaign?.id ?? '';

/**
 * The list's `model` is just the club id here. The amounts are shown as they came: the income
 * isn't worked out from the other two, and the signs are only text.
 */
function MerchantListRow({ item, model: clubId }: RowProps<OperateStatsForCampaign, string>) {
  const { campaign, actualIncome, userPay, serviceFee } = item;
  return (
    <button
      type="button"
      className={styles.campaign}
      onClick={() => openCampaignStats({ campaignId: findCampaignId(item), clubId })}
    >
      <span className={styles.heading}>
        <strong>{campaign?.title}</strong>
        <small>实收款</small>
        <Amount value={formatPrice(actualIncome)} sign="+" />
        <ChevronRight size={16} aria-hidden />
      </span>
      <span>{formatCampaignTime(campaign)}</span>
      <span>
        用户实付<span>+￥{formatPrice(userPay)}</span>
      </span>
      <span>
        服务费<span>-￥{formatPrice(serviceFee)}</span>
      </span>
    </button>
  );
}

/**
 * Uses the list's own classes and gap, so that the placeholders are laid out like the rows that
 * replace them.
 */
function CampaignsSkeleton() {
  return (
    <Skeleton className={styles.campaigns} count={3} gap={12}>
      <div className={styles.campaign}>
        <span className={styles.heading}>
          <SkeletonText width={140} />
        </span>
        <SkeletonText width={110} />
        <SkeletonText width="100%" />
        <SkeletonText width="100%" />
      </div>
    </Skeleton>
  );
}
