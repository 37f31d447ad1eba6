import type { ReactNode } from 'react';
import {
  openChooseIdentityPage,
  openMerchantStatus,
  openOperateStatsPage,
} from '#/merchant/routes';
import { useAnswerOf } from '#/widgets/viewModel/AnswerCache';
import styles from './profileClubCard.module.css';
import { clubAccounts } from './profileFacts';

interface MerchantStatusRowProps {
  clubId: string;
  /** Whether the merchant account is open. */
  isMerchant: boolean;
  participantsCount: number;
}

/** The income of the club. Without a merchant account, a link to open one. */
export function MerchantStatusRow({
  clubId,
  isMerchant,
  participantsCount,
}: MerchantStatusRowProps) {
  const account = useAnswerOf(clubAccounts, clubId);
  if (!account) return <div className={styles.rowSkeleton} />;

  const { refusal, earned } = account;
  // Show the income only if there is any: money that waits is a reason to open an account.
  const waiting = /[1-9]/.test(earned ?? '') ? earned : undefined;
  if (refusal) {
    return (
      <StatusRow earned={waiting} action="查看原因" onClick={() => openMerchantStatus(refusal)}>
        开户信息审核未通过，请重新提交~
      </StatusRow>
    );
  }
  if (!isMerchant) {
    return (
      <StatusRow earned={waiting} action="去开启" onClick={openChooseIdentityPage}>
        开启收款功能，我赚到的一键提现~
      </StatusRow>
    );
  }
  return (
    <StatusRow earned={earned} action="查看明细" onClick={() => openOperateStatsPage(clubId)}>
      {participantsCount}人来玩过 | {earned ? '一共赚了' : '收入没有读取到'}
    </StatusRow>
  );
}

interface StatusRowProps {
  children: ReactNode;
  /** A decimal text. Undefined when it couldn't be loaded. */
  earned: string | undefined;
  action: string;
  onClick: () => unknown;
}

function StatusRow({ children, earned, action, onClick }: StatusRowProps) {
  return (
    <button type="button" className={styles.row} onClick={onClick}>
      <span>
        {children}
        {earned && <b>￥{earned}</b>}
      </span>
      <strong>{action}</strong>
    </button>
  );
}
