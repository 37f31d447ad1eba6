/*
 * Shows what one campaign has earned: a summary on top, then a list of its participants. The view
 * model loads the totals together with the finished and unfinished items, and the host shows
 * placeholders until they are there. The two item lists are merged into rows, some of which may be
 * a heading instead of a person, so the row and its key both look at the kind first.
 */
import type { PageProps } from '#/navigation/routeDef';
import type { OperateStatsForCampaign } from '#/proto/gen/peltra/merchant_pb';
import { Page } from '#/widgets/controls/Page';
import { formatPrice } from '#/widgets/format/price';
import { ItemList, type RowProps } from '#/widgets/list/ItemList';
import { Avatar } from '#/widgets/people/Avatar';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import type { CampaignStatsPageArgs } from '../routes';
import { CampaignStatsViewModel } from '../shared/merchantModels';
import { Amount } from './Amount';
import styles from './campaignStats.module.css';
import { type CampaignIncomeRow, formatCampaignTime, listCampaignIncomeRows } from './incomeTexts';
import { merchantRepositoryFor } from './merchantRepositoryFor';

/** The income of one campaign, by participant. */
export default function CampaignStatsPage({ args }: PageProps<CampaignStatsPageArgs>) {
  const model = usePageViewModel(
    () => new CampaignStatsViewModel(merchantRepositoryFor(args.clubId), args.campaignId),
  );
  return (
    <Page title="本场明细">
      <ViewModelHost model={model} loading={<StatsSkeleton />}>
        {({ operateStatsForCampaign, items, unfinishedItems }) => (
          <>
            <CampaignIncomeSummary stats={operateStatsForCampaign} />
            <ItemList
              items={listCampaignIncomeRows(items, unfinishedItems)}
              row={Row}
              getKey={findRowKey}
              model={model}
            />
          </>
        )}
      </ViewModelHost>
    </Page>
  );
}

function CampaignIncomeSummary({ stats }: { stats: OperateStatsForCampaign | undefined }) {
  // Without stats, the empty object leaves all four values undefined, so the summary can still be
  // drawn.
  const { campaign, actualIncome, userPay, serviceFee } = stats ?? {};
  return (
    <section className={styles.summary} aria-label="本场实收">
      <small>本场实收</small>
      <Amount value={formatPrice(actualIncome)} size="page" />
      <p>
        <strong>{campaign?.title}</strong>
        <small>{formatCampaignTime(campaign)}</small>
      </p>
      <p>
        本场活动收入<span>+￥{formatPrice(userPay)}</span>
      </p>
      <p>
        服务费扣除<span>-￥{formatPrice(serviceFee)}</span>
      </p>
    </section>
  );
}

/**
 * The heading's kind is its whole key, so a list can hold only one heading. For a person, the
 * kind, the user and the finish time together tell rows apart, even when the same user appears
 * twice. A missing time simply leaves the end of the key empty.
 */
const findRowKey = (row: CampaignIncomeRow): string =>
  row.kind === 'heading'
    ? row.kind
    : [row.kind, row.item.user?.id, row.item.finishTime?.seconds].join(' ');

/**
 * Needs an entry for each kind of row except the heading, since the row looks up its label here by
 * kind.
 */
const attendance = { present: '已签到', left: '已下车', absent: '未签到' };

/**
 * The heading returns early, which leaves only rows with an item below it.
 */
function Row({ item: row }: RowProps<CampaignIncomeRow>) {
  if (row.kind === 'heading') return <h2 className={styles.heading}>未签到{row.count}人</h2>;
  const { user, userPay, finishTime } = row.item;
  // Participants who didn't come are paid for, too, only later.
  const hasMoneyCome = row.kind === 'present' || finishTime !== undefined;
  // The plus sign appears only once the money has come. An absent participant without a finish
  // time sees the bare amount and is marked as pending; with a finish time, the same row gets the
  // plus.
  const amount = formatPrice(userPay);
  return (
    <div className={styles.person} data-paid={hasMoneyCome}>
      <Avatar url={user?.avatarUrl} size={40} />
      <strong>{user?.nickname}</strong>
      <small>
        {attendance[row.kind]} {hasMoneyCome ? '已入账' : '待入账'}
      </small>
      <b>{hasMoneyCome ? `+${amount}` : amount}</b>
    </div>
  );
}

/**
 * Uses the classes of the real summary and rows, so that the placeholders follow their layout.
 */
function StatsSkeleton() {
  return (
    <>
      <Skeleton className={styles.summary}>
        <SkeletonText width={48} />
        <SkeletonText width={140} />
        <SkeletonText width="100%" />
        <SkeletonText width="100%" />
      </Skeleton>
      <Skeleton count={5}>
        <div className={styles.person}>
          <Avatar url={undefined} size={40} />
          <SkeletonText width={80} />
        </div>
      </Skeleton>
    </>
  );
}
