/*
 * Warns that the professional edition is about to expire and leads to the purchase sheet for the
 * club in the arguments. Closing the dialog gives no result; renewing is started from here, not by
 * the opener.
 */
import type { PageProps } from '#/navigation/routeDef';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { DateDisplayFormat, formatDateWithPattern } from '#/widgets/format/dateTime';
import { type ProfessionalExpiringArgs, showProfessionalPurchaseSheet } from '../routes';
import { PictureDialog } from '../shared/PictureDialog';
import backgroundUrl from './assets/professional_expiring.svg';

export default function ProfessionalExpiringView({ args }: PageProps<ProfessionalExpiringArgs>) {
  const close = useAnswer<never>();

  // Closes first, so that the dialog doesn't remain beneath the purchase sheet.
  function renew() {
    close();
    void showProfessionalPurchaseSheet(args.clubId);
  }

  return (
    <PictureDialog
      picture={{ url: backgroundUrl, width: 295, height: 310 }}
      note={<b>到期时间: {formatExpiry(args.expiresAt)}</b>}
      noteTop={40}
      title="专业版即将到期"
      buttonText="立即续费"
      buttonWidth={253}
      onAccept={renew}
      onClose={() => close()}
    />
  );
}

/** 2025-03-05 09:05 */
export function formatExpiry(time: Date): string {
  // The long format has dots between its parts, so 2025.03.05 becomes 2025-03-05.
  const day = formatDateWithPattern(time, DateDisplayFormat.long).replaceAll('.', '-');
  return `${day} ${formatDateWithPattern(time, DateDisplayFormat.hourOnly)}`;
}
