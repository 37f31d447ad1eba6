import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { appIconUrl, loadPicture, renderPoster } from '#/widgets/poster/posterCanvas';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import type { MyPetView } from '../../shared/petViews';
import { drawPetPoster, posterSize } from './drawPetPoster';
import { showPosterShareSheet } from './PosterShareSheet';

/** There is no space for more beside the pet. */
const shownFoods = 2;

/** Creates a poster of the pet and lets the user share it. `isWanted` returns false when they have left the page. */
export async function sharePetPoster(pet: MyPetView, isWanted: () => boolean): Promise<void> {
  try {
    const owner = getService(UserProfileStore).getCurrentUserProfile();
    const making = makePetPoster(pet, owner?.nickname ?? '');
    const poster = await showLoadingWhile('海报生成中...', making);
    if (isWanted()) await showPosterShareSheet(poster);
  } catch (error) {
    console.warn('no poster of the pet:', error);
    if (isWanted()) showTextToast('海报没有画好，请稍后重试');
  }
}

/** Loads all pictures before it draws anything. */
export async function makePetPoster(pet: MyPetView, ownerNickname: string): Promise<File> {
  const { assets, elementIconUrl, favoriteFoods } = pet.species;
  const [portrait, place, element, appIcon, foods] = await Promise.all([
    loadPicture(assets?.pictureOnMap ?? ''),
    loadPicture(assets?.backgroundOfAnimatedPortrait ?? ''),
    loadPicture(elementIconUrl),
    loadPicture(appIconUrl),
    Promise.all(
      favoriteFoods
        .slice(0, shownFoods)
        .map(async ({ name, iconUrl }) => ({ name, icon: await loadPicture(iconUrl) })),
    ),
  ]);
  if (!portrait) throw new Error('the pet itself is missing');
  const poster = { pet, ownerNickname, portrait, place, element, appIcon, foods };
  return renderPoster(posterSize, 'image/png', (context) => drawPetPoster(context, poster));
}
