/*
 * Lets the user choose a food for a pet, and shows what it would do to the vitality. All state
 * lives in `PetProfileViewModel`: a tap on a tile calls `chooseFood`, and the model's `chosenFood`
 * then decides both the pressed tile and the preview. Choosing does not feed the pet here.
 */
import { PageTitle } from '#/navigation/PageTitle';
import { AppImage } from '#/widgets/image/AppImage';
import { Skeleton } from '#/widgets/stateViews/Skeleton';
import { PetVitalityIndicator } from '../shared/PetVitalityIndicator';
import type { MyPetView } from '../shared/petViews';
import { FivePerRowGrid } from './FivePerRowGrid';
import { describeMissingFood, type Food } from './feeding';
import styles from './feedingPanel.module.css';
import type { PetProfileViewModel } from './PetProfileViewModel';

interface FeedingPanelProps {
  model: PetProfileViewModel;
  pet: MyPetView;
}

/** Shows the pet's favourite foods in the backpack, and a preview of the vitality after the chosen one. */
export function FeedingPanel({ model, pet }: FeedingPanelProps) {
  const { nickname, vitality } = pet;
  const { chosenFood } = model;
  // Without a chosen food, `preview` is undefined. With a vitality of 2 and a food that restores
  // 1, it is 3. The sum is passed on without an upper limit.
  return (
    <section className={styles.panel} aria-label="喂养">
      <PageTitle>{nickname}</PageTitle>
      <PetVitalityIndicator
        value={vitality}
        preview={chosenFood && vitality + chosenFood.restored}
        starSize={24}
      />
      <Foods model={model} pet={pet} />
    </section>
  );
}

function Foods({ model, pet }: FeedingPanelProps) {
  const { foods, favorites, chosenFood } = model;
  // A failed load turns the note into a button that tries again. `loadFoods` is passed as it is,
  // so it must work without its object in front and ignore the click event.
  if (foods.state === 'failed') {
    return (
      <button type="button" className={styles.note} onClick={model.loadFoods}>
        <span>
          背包没有打开，<strong>再试一次</strong>
        </span>
      </button>
    );
  }
  // Covers the states that are neither failed nor successful. The check for favourites has to come
  // after it, or the user would read that food is missing before the backpack has loaded.
  if (foods.state !== 'success') {
    return (
      <Skeleton className={styles.foods}>
        <FivePerRowGrid>
          <span className={styles.tile} />
        </FivePerRowGrid>
      </Skeleton>
    );
  }
  // Looks at the favourites, not at `foods`: the backpack may hold other food and still lead here.
  if (favorites.length === 0) {
    return <p className={styles.note}>{`${describeMissingFood(pet)}\n快去补给点找找吧~`}</p>;
  }
  // The chosen tile is found by identity, so `chosenFood` has to be one of the objects in
  // `favorites`. An equal copy would leave all tiles unpressed.
  return (
    <div className={styles.foods}>
      <FivePerRowGrid>
        {favorites.map((food) => (
          <FoodTile
            key={food.itemTypeId}
            food={food}
            isChosen={food === chosenFood}
            onChoose={() => model.chooseFood(food)}
          />
        ))}
      </FivePerRowGrid>
    </div>
  );
}

interface FoodTileProps {
  food: Food;
  isChosen: boolean;
  onChoose: () => void;
}

const FoodTile = ({ food, isChosen, onChoose }: FoodTileProps) => (
  <button type="button" className={styles.tile} aria-pressed={isChosen} onClick={onChoose}>
    <AppImage src={food.iconUrl} alt={food.name} width={32} height={32} fit="contain" />
    <span>x{food.number}</span>
  </button>
);
