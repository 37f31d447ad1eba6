/*
 * Lists the user's pets page by page, and leads to the sports tab when there are none.
 * `PagedItemList` takes the pets from the model and renders a `PetRow` for each, which sends taps
 * back to the model's `openPet`. The skeleton borrows the card's own style and the same gap.
 */
import { navigation } from '#/navigation/navigator';
import { mainTabs } from '#/services/mainTabs';
import type { RowProps } from '#/widgets/list/ItemList';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { Skeleton } from '#/widgets/stateViews/Skeleton';
import type { MyPetView } from '../shared/petViews';
import noPetsUrl from './assets/my_pet_tip_image.svg';
import { MyPetCard } from './MyPetCard';
import cardStyles from './myPetCard.module.css';
import type { MyPetsViewModel } from './PetHomeViewModel';
import styles from './petHome.module.css';

const gap = 8;

export function MyPetsTab({ model }: { model: MyPetsViewModel }) {
  return (
    <PagedItemList
      model={model}
      row={PetRow}
      getKey={({ petId }) => petId}
      gap={gap}
      className={styles.pets}
      loading={
        <Skeleton count={4} gap={gap} className={styles.pets}>
          <div className={cardStyles.card} />
        </Skeleton>
      }
      empty={<MyPetsEmptyTip />}
    />
  );
}

/**
 * Stays at module level: a component created inside `MyPetsTab` would be a new type in each
 * render, and React would mount the rows again.
 */
const PetRow = ({ item, model }: RowProps<MyPetView, MyPetsViewModel>) => (
  <MyPetCard pet={item} onOpen={() => model.openPet(item)} />
);

/**
 * The tab index is looked up by name, so the link survives a new order of the main tabs.
 */
function MyPetsEmptyTip() {
  return (
    <div className={styles.tip}>
      <img src={noPetsUrl} width={93} height={104} alt="" />
      <h2>你还没有幻兽哦</h2>
      <p>快Peltra运动捉幻兽吧~</p>
      <button
        type="button"
        onClick={() => navigation.goLocation(`/?tabIndex=${mainTabs.indexOf('together')}`)}
      >
        去运动
      </button>
    </div>
  );
}
