/*
 * Shows the picture, name and description of an item in a dialog above the current page.
 * `showPetItemDialog` pushes it as an overlay through the navigation, so the caller needs no state
 * for it, and the button closes it like a page.
 */
import { navigation } from '#/navigation/navigator';
import { useClosePage } from '#/navigation/pageHooks';
import type { ItemType } from '#/proto/gen/pet_pb';
import { PillButton } from '#/widgets/controls/PillButton';
import { AppImage } from '#/widgets/image/AppImage';
import styles from './petItemDialog.module.css';

export function showPetItemDialog(itemType: ItemType): void {
  void navigation.pushOverlay(<PetItemDialog itemType={itemType} />);
}

function PetItemDialog({ itemType: { name, iconUrl, description } }: { itemType: ItemType }) {
  // Called inside the dialog, not in `showPetItemDialog`, since hooks work only while a component
  // renders.
  const close = useClosePage();
  return (
    <div className={styles.stage}>
      <div className={styles.card} role="dialog" aria-modal="true" aria-label={name}>
        <span className={styles.circle}>
          <AppImage src={iconUrl} width={48} height={48} fit="contain" />
        </span>
        <h2>{name}</h2>
        <p>{description}</p>
        <PillButton size="medium" onClick={() => close()}>
          确定
        </PillButton>
      </div>
    </div>
  );
}
