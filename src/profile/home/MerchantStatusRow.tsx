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
  /** Whether the account is open. */
  isMerchant: boolean;
  participantsCount: number;
}

/** What the club has earned; before that, the way to an account that the money can go to. */
export function MerchantStatusRow({
  clubId,
  isMerchant,
  participantsCount,
}: MerchantStatusRowProps) {
  const account = useAnswerOf(clubAccounts, clubId);
  if (!account) return <div className={styles.rowToCome} />;

  const { refusal, earned } = account;
  if (refusal) {
    return (
      <StatusRow action="查看原因" onClick={() => openMerchantStatus(refusal)}>
        开户信息审核未通过，请重新提交~
      </StatusRow>
    );
  }
  if (!isMerchant) {
    return (
      <StatusRow action="去开启" onClick={openChooseIdentityPage}>
        开启收款功能，我赚到的一键提现~
      </StatusRow>
    );
  }
  return (
    <StatusRow action="查看明细" onClick={openOperateStatsPage}>
      {participantsCount}人来玩过 | {earned ? '一共赚了' : '收入没有读取到'}
      {earned && <b>￥{earned}</b>}
    </StatusRow>
  );
}

interface StatusRowProps {
  children: ReactNode;
  action: string;
  onClick: () => unknown;
}

function StatusRow({ children, action, onClick }: StatusRowProps) {
  return (
    <button type="button" className={styles.row} onClick={onClick}>
      <span>{children}</span>
      <strong>{action}</strong>
    </button>
  );
}
