/*
 * Shows the text card of one pet: its name, its figures, its favourite foods and the stories of
 * its species. Renaming goes through a sheet that hands the new name to the view model. The card
 * keeps no state of its own and shows the new name once it is rendered with the changed pet.
 * Level, vitality and the rename button are left out for a pet that the user doesn't own.
 */
import { Pencil } from 'lucide-react';
import { PageTitle } from '#/navigation/PageTitle';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { showTextInputSheet } from '#/widgets/sheet/textInputSheet';
import { FavoriteFoods } from '../shared/FavoriteFoods';
import { PetExperienceBar } from '../shared/PetExperienceBar';
import { PetLevelLabel } from '../shared/PetLevelLabel';
import { PetVitalityIndicator } from '../shared/PetVitalityIndicator';
import type { MyPetView } from '../shared/petViews';
import type { PetProfileViewModel } from './PetProfileViewModel';
import styles from './petFacts.module.css';
import { StrokedTitleText } from './StrokedTitleText';

/**
 * The hint in the rename sheet states this limit in words, so change both together.
 */
const maxNicknameLength = 6;

/** The pet's name, level and vitality, and the story of its species. */
export function PetFacts({ model, pet }: { model: PetProfileViewModel; pet: MyPetView }) {
  const { petId, nickname, species, isOwned } = pet;
  const rename = () =>
    showTextInputSheet('更改幻兽昵称', {
      hint: '请输入幻兽昵称，最多6个字',
      maxLength: maxNicknameLength,
      // The pet from this render is good enough here: rename takes only its petId and then changes
      // the current entry with that id.
      save: (name) => model.rename(pet, name),
    });
  return (
    <article className={styles.facts}>
      <div className={styles.head}>
        <PageTitle>{nickname}</PageTitle>
        {isOwned && (
          <>
            <IconLabelButton icon={<Pencil size={16} aria-hidden />} name="改名" onClick={rename} />
            <PetVitalityIndicator key={petId} value={pet.vitality} starSize={28} />
          </>
        )}
      </div>
      <div className={styles.figures}>
        {isOwned && (
          <div>
            <p className={styles.level}>
              <PetExperienceBar
                className={styles.experience}
                experience={pet.experience}
                experienceToNextLevel={pet.experienceToNextLevel}
              />
              <PetLevelLabel level={pet.level} size={20} />
            </p>
            <p className={styles.acquaintance}>{pet.acquaintanceText}</p>
          </div>
        )}
        <FavoriteFoods foods={species.favoriteFoods} className={styles.favorites} />
      </div>
      <Tale title={species.origin} text={species.story} />
      <Tale title="幻兽小传" text={species.biography} />
    </article>
  );
}

function Tale({ title, text }: { title: string; text: string }) {
  // Without a text the heading goes too, so a species with no biography leaves no empty section.
  if (!text) return null;
  return (
    <section className={styles.tale}>
      <h2>
        <StrokedTitleText text={title} />
      </h2>
      <p>{text}</p>
    </section>
  );
}
