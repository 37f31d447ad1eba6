/*
 * Draws the selected pet in front of its scenery, as a moving portrait, a poster or a silhouette,
 * with the controls on top. Which picture appears follows from the poster setting in the model and
 * from whether the species is known to the user. Taps on the pet are local state, while a meal
 * comes from the model and is ended through endMeal when its animation is over.
 */
import { useRef, useState } from 'react';
import { chooseTabByKey } from '#/widgets/controls/chooseTabByKey';
import { AppImage } from '#/widgets/image/AppImage';
import { useIsVisible } from '#/widgets/viewModel/useIsVisible';
import { findStillPortrait, type MyPetView } from '../shared/petViews';
import { VitalityStar } from '../shared/VitalityStar';
import { EatingAnimation } from './EatingAnimation';
import type { PetProfileViewModel } from './PetProfileViewModel';
import { PetStrip } from './PetStrip';
import styles from './petStage.module.css';

interface PetStageProps {
  model: PetProfileViewModel;
  pet: MyPetView;
}

/** The selected pet in its habitat, with the strip of all pets above it. */
export function PetStage({ model, pet }: PetStageProps) {
  const { isFeeding, pets } = model;
  const { species, isOwned } = pet;
  const { assets, elementName, elementColor } = species;
  // A species counts as known if the user owns this pet or has collected the species in another
  // way. PetStripCard uses the same rule, so change both together.
  const isKnown = isOwned || species.isCollected;
  // The model keeps the poster setting when another pet is selected. For an unknown species it is
  // ignored here, as there is no tab for the poster either.
  const isPosterShown = model.isPosterShown && isKnown;
  // The controls are inert during feeding, so the pet can't be switched while the backpack is
  // open. The strip also appears for a single pet after a failed load, because it holds the retry
  // button.
  return (
    <section
      className={styles.stage}
      data-feeding={isFeeding}
      style={{ '--element': elementColor }}
      aria-label={pet.nickname}
    >
      <AppImage className={styles.scenery} src={assets?.backgroundOfAnimatedPortrait} />
      <Inhabitant model={model} pet={pet} isKnown={isKnown} isPosterShown={isPosterShown} />
      <div className={styles.shade} />
      <div className={styles.controls} inert={isFeeding}>
        {(pets.length > 1 || model.hasLoadFailed) && (
          <PetStrip className={styles.strip} model={model} />
        )}
        {elementName && <span className={styles.element}>{elementName}</span>}
        <div className={styles.views} role="tablist" onKeyDown={chooseTabByKey} aria-label="画面">
          <button
            type="button"
            role="tab"
            aria-selected={!isPosterShown}
            onClick={() => model.showPoster(false)}
          >
            动态
          </button>
          {isKnown && (
            <button
              type="button"
              role="tab"
              aria-selected={isPosterShown}
              onClick={() => model.showPoster(true)}
            >
              海报
            </button>
          )}
        </div>
      </div>
    </section>
  );
}

interface InhabitantProps extends PetStageProps {
  isKnown: boolean;
  isPosterShown: boolean;
}

function Inhabitant({ model, pet, isKnown, isPosterShown }: InhabitantProps) {
  const { petId, species } = pet;
  const { assets } = species;
  if (isPosterShown) {
    return <AppImage className={styles.poster} src={assets?.backgroundPoster} alt="海报" />;
  }
  // The key gives each pet a fresh component. Without it, the tap count and the star of one pet
  // would carry over to the next.
  if (isKnown) return <LivingPet key={petId} model={model} pet={pet} />;
  return (
    <AppImage
      className={styles.silhouette}
      src={assets?.largeSilhouettePicture}
      fit="contain"
      alt="待解锁"
    />
  );
}

/** An animated pet that reacts to taps. The animation runs only while the pet is visible. */
function LivingPet({ model, pet }: PetStageProps) {
  // endMeal can be taken out of the model like this only because it is an arrow function that
  // keeps its this.
  const { meal, endMeal } = model;
  const box = useRef<HTMLButtonElement>(null);
  const isSeen = useIsVisible(box);
  // The count starts at 0, which means no star yet. Each tap raises it, and as the key of the star
  // it mounts a new one at the tapped place. The remainder by 2 goes 1, 0, 1, so the attribute
  // changes with each tap.
  const [touch, setTouch] = useState({ count: 0, left: 0, top: 0 });
  const { portraitUrl, vitality, species } = pet;
  // Read during rendering without a listener, so a changed system setting takes effect at the next
  // render.
  const isMoving = isSeen && !matchMedia('(prefers-reduced-motion: reduce)').matches;
  // The still portrait always lies beneath, so something is visible until the moving one has
  // loaded. The key of the meal includes the number left: two melons in a row give the numbers 2
  // and 1, so the second meal starts its own animation.
  return (
    <button
      ref={box}
      type="button"
      className={styles.pet}
      aria-label="摸摸TA"
      onClick={({ nativeEvent: { offsetX: left, offsetY: top } }) =>
        setTouch({ count: touch.count + 1, left, top })
      }
    >
      <span
        className={styles.portrait}
        data-touched={touch.count > 0 ? touch.count % 2 : undefined}
      >
        <AppImage src={findStillPortrait(species.assets, vitality)} fit="contain" />
        {isMoving && (
          <img
            src={portraitUrl}
            alt=""
            onLoad={({ currentTarget }) => currentTarget.setAttribute('data-moves', '')}
            // The picture of another mood, after a meal, may get lost.
            onError={({ currentTarget }) => currentTarget.removeAttribute('data-moves')}
          />
        )}
      </span>
      {touch.count > 0 && (
        <span
          key={touch.count}
          className={styles.star}
          style={{ left: touch.left, top: touch.top }}
        >
          <VitalityStar kind="happy" isPlaying={false} />
        </span>
      )}
      {meal && (
        <span className={styles.meal}>
          <EatingAnimation
            key={`${meal.itemTypeId} ${meal.number}`}
            foodUrl={meal.iconUrl}
            onEnd={endMeal}
          />
        </span>
      )}
    </button>
  );
}
