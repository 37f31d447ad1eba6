/*
 * Draws one large button with the number of participants and two amounts of money. A click goes
 * through `actForClub`, so the stats page opens only once the club is the current one. Each amount
 * passes through `Amount`, which handles a missing value, and then `WrittenAmount`, which splits
 * it at the decimal point.
 */
import { ChevronRight } from 'lucide-react';
import { openOperateStatsPage } from '#/merchant/routes';
import { actForClub } from './actForClub';
import type { Income } from './ClubViewModel';
import styles from './incomeCard.module.css';
import { splitAmount } from './splitAmount';

interface IncomeCardProps {
  clubId: string;
  income: Income;
  participantCount: number;
}

/** The owner's income. Opens the accounts. */
export function IncomeCard({ clubId, income, participantCount }: IncomeCardProps) {
  return (
    <button
      type="button"
      className={styles.income}
      onClick={() => actForClub(clubId, () => openOperateStatsPage(clubId))}
    >
      <span className={styles.incomeTitle}>
        我赚到的
        <small>
          查看全部
          <ChevronRight size={12} aria-hidden />
        </small>
      </span>
      <span className={styles.people}>
        {participantCount >= 1 ? (
          <>
            <b>{participantCount}</b> 人来你这里玩，收获了运动的快乐~
          </>
        ) : (
          '还没有小伙伴来你这里玩，加油发活动哦～'
        )}
      </span>
      <span className={styles.amounts}>
        <Amount name="累计赚了" value={income.earned} />
        <Amount name="当前可提现金额" value={income.balance} />
      </span>
    </button>
  );
}

/**
 * Only `undefined` shows as `--`. An empty string goes on to `splitAmount` and reads 0.00.
 */
function Amount({ name, value }: { name: string; value: string | undefined }) {
  return (
    <span>
      <small>{name}</small>
      <span className={styles.amount}>
        ￥{value === undefined ? '--' : <WrittenAmount value={value} />}
      </span>
    </span>
  );
}

/**
 * "12" is split into "12" and "00" and reads 12.00, with only the yuan in bold.
 */
function WrittenAmount({ value }: { value: string }) {
  const [yuan, fen] = splitAmount(value);
  return (
    <>
      <b>{yuan}</b>.{fen}
    </>
  );
}
