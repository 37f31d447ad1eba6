import { MerchantType } from '#/proto/gen/peltra/merchant_pb';
import { MerchantStatus } from '#/proto/gen/peltra/person_pb';
import type { Club, ClubWorld } from './clubs.ts';
import type { Person } from './people.ts';
import { days } from './time.ts';

/** An organiser's payment account. */
export interface Merchant {
  /** The id of the person. */
  id: string;
  type: MerchantType;
  /** Partly masked. */
  bankNo: string;
  /** The code of the contract. Empty after it was signed. */
  signCode: string;
  /** The bank's answer, which is valid from `reviewedAt` on. Before that, the account is in review. */
  status: MerchantStatus;
  failReason: string;
  reviewedAt: number;
}

export interface Withdrawal {
  id: string;
  clubId: string;
  /** In fen. */
  amount: number;
  bankNo: string;
  createdAt: number;
  /** Empty for a successful withdrawal. */
  failReason: string;
}

/** Income from campaigns before the initial world, in fen. */
export interface EarlierIncome {
  /** The id of the club. */
  id: string;
  amount: number;
}

export interface MerchantWorld {
  merchants: Merchant[];
  withdrawals: Withdrawal[];
  earlierIncomes: EarlierIncome[];
}

export const blurredPhotos = '身份证照片不够清晰，请重新拍摄上传';
export const unlikePapers = '银行卡户名与身份证姓名不一致，请核对后重新提交';

/** One person for each answer of the bank. All others have no account. */
const answers: Record<string, Pick<Merchant, 'status' | 'failReason'>> = {
  陈屿: { status: MerchantStatus.NORMAL, failReason: '' },
  周野: { status: MerchantStatus.UPLOAD_PIC, failReason: blurredPhotos },
  夏至: { status: MerchantStatus.REGISTERED, failReason: unlikePapers },
};

const bankNo = '6222****8816';
const weeksOfWithdrawals = 26;

export function createMerchants(
  people: readonly Person[],
  { clubs }: Pick<ClubWorld, 'clubs'>,
  now: number,
): MerchantWorld {
  const merchants = people.flatMap(({ id, nickname }) => {
    const answer = answers[nickname];
    const papers = { type: MerchantType.INDIVIDUAL, bankNo, signCode: '' };
    return answer ? [{ id, ...papers, ...answer, reviewedAt: now - days(2) }] : [];
  });
  const club = clubs.find(({ name }) => name === '山野户外');
  if (!club) throw new Error('The club with an income is missing');
  return {
    merchants,
    withdrawals: createWithdrawals(club, now),
    earlierIncomes: [{ id: club.id, amount: 8_652_350 }],
  };
}

/** One for each week. The third one has failed. */
const createWithdrawals = ({ id: clubId }: Club, now: number): Withdrawal[] =>
  Array.from({ length: weeksOfWithdrawals }, (_, week) => ({
    id: `withdrawal-${clubId}-${week}`,
    clubId,
    amount: 180_000 + ((week * 37_550) % 210_000),
    bankNo,
    createdAt: now - days(7 * week + 3),
    failReason: week === 2 ? '银行系统维护，款项已退回' : '',
  }));
