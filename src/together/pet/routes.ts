import { openRoute } from '#/navigation/openRoute';
import { readFlag, readTexts, requireTexts } from '#/navigation/routeArgs';
import type { FullScreenRouteDef, PageRouteDef } from '#/navigation/routeDef';
import { pageToCome } from '#/widgets/toCome/pageToCome';
import type { MyPetView } from './shared/petViews';

/** The games themselves are no part of the app; their locations say so with an error. */
function refuseGame(): never {
  throw new Error('this game is no part of the app');
}

export const gameRoute: PageRouteDef = {
  prefix: '/',
  name: 'game',
  ...pageToCome('宠物游戏'),
  readArgs: refuseGame,
};

export const fruitPickingGameRoute: PageRouteDef = {
  prefix: '/',
  name: 'fruit_picking_game',
  ...pageToCome('摘果子'),
  readArgs: refuseGame,
};

export const catchSuccessRoute: FullScreenRouteDef = {
  prefix: '',
  name: '/catch_result_success',
  translucent: true,
  ...pageToCome('抓到的宠物'),
  readArgs: refuseGame,
};

export const myPetHomeRoute: PageRouteDef = {
  prefix: '/',
  name: 'my_pet_home_page',
  page: () => import('./home/PetHomePage'),
};

export type PetProfileSource = 'myPets' | 'compendium' | 'other';

export interface PetProfileRouteArgs {
  /** For the compendium the number of a species. */
  petId: string;
  source: PetProfileSource;
  /** The tapped pet, shown until its profile has loaded. */
  pet?: MyPetView | undefined;
}

export const petProfileRoute: PageRouteDef<PetProfileRouteArgs> = {
  prefix: '/',
  name: 'pet_profile_page',
  page: () => import('./profile/PetProfilePage'),
  readArgs: ({ query, extra }) => {
    const source = query.get('sourceTypeStr');
    return {
      ...readTexts(query, 'petId'),
      source: source === 'myPets' || source === 'compendium' ? source : 'other',
      pet: extra as MyPetView | undefined,
    };
  },
};

export const openPetProfile = ({ petId, source, pet }: PetProfileRouteArgs) =>
  openRoute(petProfileRoute, { petId, sourceTypeStr: source }, pet);

export interface CatchResultRouteArgs {
  allowNextCapture: boolean;
  petImageUrl: string;
}

export const catchResultRoute: FullScreenRouteDef<CatchResultRouteArgs> = {
  prefix: '',
  name: '/catch_result',
  translucent: true,
  ...pageToCome('捕捉结果'),
  readArgs: ({ query }) => {
    requireTexts(query, 'allowNextCapture');
    return {
      allowNextCapture: readFlag(query, 'allowNextCapture'),
      ...readTexts(query, 'petImageUrl'),
    };
  },
};

export const openCatchResult = (args: CatchResultRouteArgs) => openRoute(catchResultRoute, args);

/** True when the person wants to begin. */
export const gameIntroductionRoute: FullScreenRouteDef = {
  prefix: '',
  name: '/game_getting_started',
  translucent: true,
  ...pageToCome('游戏指南'),
};
