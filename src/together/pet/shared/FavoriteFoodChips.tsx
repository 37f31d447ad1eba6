/*
 * Shows all the given favourite foods as a list of icons with names, after a label. An empty list
 * renders nothing, so the label doesn't stand alone.
 */
import { AppImage } from '#/widgets/image/AppImage';
import styles from './petStats.module.css';
import type { PetFoodItemView } from './petViews';

export function FavoriteFoodChips({ foods }: { foods: readonly PetFoodItemView[] }) {
  if (foods.length === 0) return null;
  return (
    <div className={styles.favorites}>
      喜欢
      <ul>
        {foods.map(({ foodTypeId, name, iconUrl }) => (
          <li key={foodTypeId}>
            <AppImage src={iconUrl} width={24} height={24} fit="contain" />
            <span>{name}</span>
          </li>
        ))}
      </ul>
    </div>
  );
}
