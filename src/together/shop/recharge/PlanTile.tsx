/*
 * Draws one recharge plan as a tappable tile inside a radio group. It holds no state: the parent
 * passes in whether the tile is selected, and a tap only calls back, so the mark appears once the
 * parent renders again.
 */
import type { ListPeltraCoinExchangePlansResponse_Plan as Plan } from '#/proto/gen/shelves_pb';
import { AppImage } from '#/widgets/image/AppImage';
import { formatYuanPrice } from './priceText';
import styles from './recharge.module.css';
import { SelectedMark } from './SelectedMark';

interface PlanTileProps {
  plan: Plan;
  isSelected: boolean;
  onSelect: () => void;
}

/**
 * The aria-label replaces the button's content for screen readers, so a change to the visible
 * price or discount needs the same change there. The struck-out list price appears only along with
 * a discount text.
 */
export function PlanTile({ plan, isSelected, onSelect }: PlanTileProps) {
  const { iconUrl, peltraCoinCount, salesPrice, listPrice, discountDescription } = plan;
  return (
    // biome-ignore lint/a11y/useSemanticElements: drawn as a card to tap
    <button
      type="button"
      role="radio"
      className={styles.plan}
      aria-checked={isSelected}
      aria-label={`${peltraCoinCount} P币，${formatYuanPrice(salesPrice?.value ?? '')} ${discountDescription}`}
      onClick={onSelect}
    >
      <AppImage src={iconUrl} className={styles.coins} shownWidth={64} fit="contain" />
      <span className={styles.coinCount}>{peltraCoinCount}</span>
      <span className={styles.price}>
        {formatYuanPrice(salesPrice?.value ?? '')}
        {discountDescription && <s>{formatYuanPrice(listPrice?.value ?? '')}</s>}
      </span>
      {discountDescription && <span className={styles.discount}>{discountDescription}</span>}
      {isSelected && <SelectedMark />}
    </button>
  );
}
