import type { PageProps } from '#/navigation/routeDef';
import closeUrl from '#/widgets/assets/ic_close_trans.svg';
import { IconButton } from '#/widgets/controls/IconButton';
import { PillButton } from '#/widgets/controls/PillButton';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { DateDisplayFormat, formatDateWithPattern } from '#/widgets/format/dateTime';
import { type ProfessionalExpiringArgs, showProfessionalPurchaseSheet } from '../routes';
import backgroundUrl from './assets/professional_expiring.svg';
import styles from './professionalExpiring.module.css';

export default function ProfessionalExpiringView({ args }: PageProps<ProfessionalExpiringArgs>) {
  const close = useAnswer<never>();

  function renew() {
    close();
    void showProfessionalPurchaseSheet();
  }

  return (
    <div className={styles.stage}>
      <div className={styles.dialog} role="dialog" aria-modal="true" aria-label="专业版即将到期">
        <img src={backgroundUrl} width={295} height={310} alt="" />
        <p className={styles.time}>到期时间: {formatExpiry(args.expiresAt)}</p>
        <h2 className={styles.title}>专业版即将到期</h2>
        <PillButton className={styles.renew} onClick={renew}>
          立即续费
        </PillButton>
        <div className={styles.close}>
          <IconButton src={closeUrl} name="关闭" size={32} onClick={() => close()} />
        </div>
      </div>
    </div>
  );
}

/** 2025-03-05 09:05 */
export function formatExpiry(time: Date): string {
  const day = formatDateWithPattern(time, DateDisplayFormat.long).replaceAll('.', '-');
  return `${day} ${formatDateWithPattern(time, DateDisplayFormat.hourOnly)}`;
}
