/*
 * Lets the user switch between pets in a scrolling row, or retry when the others couldn't be
 * loaded. A tap on a card calls select on the model; the new selectedPetId then comes back through
 * the props and an effect scrolls that card to the middle. The effect finds the card by its
 * aria-current attribute, which ties it to the markup of PetStripCard.
 */
import { memo, useEffect, useRef } from 'react';
import { AppImage } from '#/widgets/image/AppImage';
import { useRetryOnline } from '#/widgets/stateViews/useRetryOnline';
import { EquippedPetBadge } from '../shared/PetBadges';
import type { MyPetView } from '../shared/petViews';
import type { PetProfileViewModel } from './PetProfileViewModel';
import styles from './petStrip.module.css';

/** All pets of the source with the selected one in the middle, or a retry button after a failure. */
export function PetStrip({ model, className }: { model: PetProfileViewModel; className?: string }) {
  const { pets, selectedPetId } = model;
  const list = useRef<HTMLUListElement>(null);
  const count = pets.length;

  // biome-ignore lint/correctness/useExhaustiveDependencies: the place changes with what is in the list
  useEffect(() => {
    const scroller = list.current;
    const selected = scroller?.querySelector<HTMLElement>('[aria-current]')?.parentElement;
    // There is no list while the retry button is shown, and no marked card if the selected pet
    // isn't in the list.
    if (!scroller || !selected) return;
    // Centres the list item. With an offset of 500, a width of 60 and a visible width of 360, the
    // result is 500 - 150 = 350. Near the start it gets negative, and the browser stops at 0.
    const left = selected.offsetLeft + (selected.offsetWidth - scroller.clientWidth) / 2;
    scroller.scrollTo({ left, behavior: 'smooth' });
  }, [selectedPetId, count]);

  return (
    <div className={`${styles.strip} ${className}`}>
      {count > 1 ? (
        <ul ref={list} className={styles.pets}>
          {pets.map((pet) => (
            <li key={pet.petId}>
              <PetStripCard model={model} pet={pet} isSelected={pet.petId === selectedPetId} />
            </li>
          ))}
        </ul>
      ) : (
        <Retry onRetry={model.reloadPets} />
      )}
    </div>
  );
}

function Retry({ onRetry }: { onRetry: () => unknown }) {
  useRetryOnline(onRetry);
  return (
    <button type="button" className={styles.retry} onClick={onRetry}>
      其他幻兽没有加载出来，<span>再试一次</span>
    </button>
  );
}

/**
 * memo compares these props by identity. That pays off because changePet returns the untouched
 * pets as the same objects, so a rename or a meal redraws one card.
 */
interface PetStripCardProps {
  model: PetProfileViewModel;
  pet: MyPetView;
  isSelected: boolean;
}

/** Memoized, since some users have dozens of pets. */
const PetStripCard = memo(function PetStripCard({ model, pet, isSelected }: PetStripCardProps) {
  const { species, isOwned, isEquipped, nickname } = pet;
  const { assets, elementColor } = species;
  const isKnown = isOwned || species.isCollected;
  // aria-current must be missing on the other cards, hence undefined. React would write false as
  // text, and the selector in PetStrip would then match the first card.
  return (
    <button
      type="button"
      className={styles.card}
      style={{ '--element': isKnown ? elementColor : undefined }}
      aria-current={isSelected || undefined}
      onClick={() => model.select(pet.petId)}
    >
      <AppImage
        className={styles.face}
        src={isKnown ? assets?.avatar : assets?.silhouettePicture}
        shownWidth={48}
        fit="contain"
      />
      <span className={styles.tag}>
        <span>{isKnown ? nickname : '待解锁'}</span>
      </span>
      {isEquipped && (
        <span className={styles.badge}>
          <EquippedPetBadge isAnimated={isSelected} />
        </span>
      )}
    </button>
  );
});
