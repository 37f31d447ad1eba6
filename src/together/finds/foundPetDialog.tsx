/*
 * Opens a dialog over the current page and turns its result into navigation. `showFoundPet` waits
 * until the overlay closes. The first button closes it with true, which leads to the pet's home,
 * and the second passes no value, so the user stays where they are.
 */
import { navigation } from '#/navigation/navigator';
import { openRoute } from '#/navigation/openRoute';
import { useClosePage } from '#/navigation/pageHooks';
import type { PetSpecies } from '#/proto/gen/pet_pb';
import { myPetHomeRoute } from '#/together/pet/routes';
import { RarityLabel } from '#/together/pet/shared/PetBadges';
import { PillButton } from '#/widgets/controls/PillButton';
import styles from './foundPetDialog.module.css';

/** Celebrates a pet that the user has found. */
export async function showFoundPet(species: PetSpecies): Promise<void> {
  const goesHome = await navigation.pushOverlay<boolean>(<FoundPetDialog species={species} />, {
    barrier: 'var(--color-shade-60)',
  });
  // Not awaited, so the caller's promise resolves without waiting for the home page.
  if (goesHome) void openRoute(myPetHomeRoute);
}

function FoundPetDialog({ species }: { species: PetSpecies }) {
  const { name, rarity, story, assets } = species;
  const close = useClosePage();
  // The browser takes `portraitHappy` if the user prefers reduced motion and the animated portrait
  // otherwise. Without `assets` both sources are undefined, and the texts and buttons still work.
  return (
    <div className={styles.stage}>
      <div className={styles.card} role="dialog" aria-modal="true" aria-label={`遇见${name}`}>
        <div className={styles.light} />
        <picture className={styles.pet}>
          <source media="(prefers-reduced-motion: reduce)" srcSet={assets?.portraitHappy} />
          <img src={assets?.happyAnimatedPortrait} width={190} height={260} alt="" />
        </picture>
        <div className={styles.news}>
          <h2>
            遇见{name}啦！
            <RarityLabel rarity={rarity} />
          </h2>
          <p>{story}</p>
          <p className={styles.outcome}>它喜欢你，已经跟你回家了</p>
          <PillButton onClick={() => close(true)}>去看看它</PillButton>
          <PillButton tone="plain" size="medium" onClick={() => close()}>
            继续赶路
          </PillButton>
        </div>
      </div>
    </div>
  );
}
