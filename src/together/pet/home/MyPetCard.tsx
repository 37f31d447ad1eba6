/*
 * Draws one pet of the user as a card that is a single large button. The card keeps no state:
 * everything comes from the `MyPetView`, and a tap goes to `onOpen`, so the caller decides what
 * opening means. As HTML allows only phrasing content in a button, the markup here consists of
 * spans instead of blocks.
 */
import { AppImage } from '#/widgets/image/AppImage';
import { FavoriteFoods } from '../shared/FavoriteFoods';
import { EquippedPetBadge, NewPetBadge, RarityLabel } from '../shared/PetBadges';
import { PetExperienceBar } from '../shared/PetExperienceBar';
import { PetLevelLabel } from '../shared/PetLevelLabel';
import { PetVitalityIndicator } from '../shared/PetVitalityIndicator';
import { findStillPortrait, type MyPetView } from '../shared/petViews';
import styles from './myPetCard.module.css';

export function MyPetCard({ pet, onOpen }: { pet: MyPetView; onOpen: () => void }) {
  const { species, nickname, vitality } = pet;
  // The portrait depends on the vitality, so a refresh after feeding can change the picture too.
  // The badge has room for one mark, and "new" wins: an equipped pet that is still new shows
  // `NewPetBadge`, and `EquippedPetBadge` appears once `isNew` is false.
  return (
    <button
      type="button"
      className={styles.card}
      style={{ '--element': species.elementColor }}
      onClick={onOpen}
    >
      <span className={styles.band} />
      <span className={styles.texts}>
        <strong>{nickname}</strong>
        <span>{pet.acquaintanceText}</span>
        <FavoriteFoods foods={species.favoriteFoods} className={styles.foods} />
      </span>
      <RarityLabel rarity={species.rarity} className={styles.rarity} />
      <AppImage
        className={styles.portrait}
        src={findStillPortrait(species.assets, vitality)}
        shownWidth={118}
        fit="contain"
      />
      <span className={styles.badge}>
        {pet.isNew ? <NewPetBadge /> : pet.isEquipped && <EquippedPetBadge />}
      </span>
      <span className={styles.stats}>
        <AppImage
          className={styles.element}
          src={species.elementIconUrl}
          shownWidth={20}
          fit="contain"
        />
        <PetVitalityIndicator value={vitality} starSize={20} />
        <PetExperienceBar
          experience={pet.experience}
          experienceToNextLevel={pet.experienceToNextLevel}
          look="myPetList"
          className={styles.experience}
        />
        <PetLevelLabel level={pet.level} size={20} />
      </span>
    </button>
  );
}
