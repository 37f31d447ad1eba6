import { AppImage } from '#/widgets/image/AppImage';
import { EquippedPetBadge, NewPetBadge, RarityLabel } from '../shared/PetBadges';
import { PetExperienceBar } from '../shared/PetExperienceBar';
import { PetLevelLabel } from '../shared/PetLevelLabel';
import { PetVitalityIndicator } from '../shared/PetVitalityIndicator';
import { findStillPortrait, type MyPetView } from '../shared/petViews';
import styles from './myPetCard.module.css';

const shownFoods = 2;

export function MyPetCard({ pet, onOpen }: { pet: MyPetView; onOpen: () => void }) {
  const { species, nickname, vitality } = pet;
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
        {species.favoriteFoods.length > 0 && (
          <span className={styles.foods}>
            喜欢吃
            {species.favoriteFoods.slice(0, shownFoods).map(({ foodTypeId, name, iconUrl }) => (
              <AppImage
                key={foodTypeId}
                src={iconUrl}
                alt={name}
                width={14}
                height={14}
                fit="contain"
              />
            ))}
          </span>
        )}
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
