/*
 * Shows a bottom sheet with one button for each given item and hands the tapped item back as the
 * answer of the sheet.
 */
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { showAppBottomSheet } from '#/widgets/sheet/bottomSheet';
import type { TicketMenuItem } from '../wallet/ticketCardState';
import styles from './ticketMenu.module.css';

/**
 * The `Record` type makes an item without a label a compile error.
 */
const labels: Record<TicketMenuItem, string> = {
  viewPolicy: '查看保单',
  contactOrganiser: '联系主理人',
  quit: '下车',
  quitWaiting: '取消候补',
  cancelOrder: '取消支付',
  giveBack: '退回赠票',
  fillQuestionnaire: '填写问卷',
};

interface TicketMenuProps {
  /**
   * Shown in this order. Each item may occur once, since it is also the React key.
   */
  items: readonly TicketMenuItem[];
  /** Opens above the menu. All other items close it first. */
  onContact: () => unknown;
}

/** Resolves with the action that the person chooses. */
export function showTicketMenu(menu: TicketMenuProps): Promise<TicketMenuItem | undefined> {
  // A tap on `contactOrganiser` runs `onContact` without calling `answer`, so that tap gives the
  // caller no result.
  return showAppBottomSheet(<TicketMenu {...menu} />, { hasHeader: false, height: 560 });
}

function TicketMenu({ items, onContact }: TicketMenuProps) {
  const answer = useAnswer<TicketMenuItem>();
  return (
    <div className={styles.menu}>
      {items.map((item) => (
        <button
          key={item}
          type="button"
          onClick={() => (item === 'contactOrganiser' ? onContact() : answer(item))}
        >
          {labels[item]}
        </button>
      ))}
    </div>
  );
}
