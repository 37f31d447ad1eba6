/*
 * Shows the first favourite foods of a pet as small icons in a line of text, with their names as
 * alternative texts.
 */
import { AppImage } from '#/widgets/image/AppImage';
import type { PetFoodItemView } from './petViews';

/**
 * Further favourites are left out without a hint.
 */
const shownFoods = 2;

interface FavoriteFoodsProps {
  foods: readonly PetFoodItemView[];
  className: string | undefined;
}

/** Renders nothing for a pet without favourites. */
export function FavoriteFoods({ foods, className }: FavoriteFoodsProps) {
  if (foods.length === 0) return null;
  return (
    <span className={className}>
      喜欢吃
      {foods.slice(0, shownFoods).map(({ foodTypeId, name, iconUrl }) => (
        <AppImage key={foodTypeId} src={iconUrl} alt={name} width={14} height={14} fit="contain" />
      ))}
    </span>
  );
}
