/*
 * Describes the routes of the pet home and of a pet's profile. openPetProfile puts the id and the
 * source into the query and passes the pet along as an object; readArgs turns them back into the
 * arguments of the page.
 */
import { openRoute } from '#/navigation/openRoute';
import { readTexts } from '#/navigation/routeArgs';
import type { PageRouteDef } from '#/navigation/routeDef';
import type { MyPetView } from './shared/petViews';

export const myPetHomeRoute: PageRouteDef = {
  prefix: '/',
  name: 'my_pet_home_page',
  // The dynamic import loads the code of the page when this function is called, not with the
  // routes.
  page: () => import('./home/PetHomePage'),
};

export type PetProfileSource = 'myPets' | 'compendium' | 'other';

export interface PetProfileRouteArgs {
  /** For the compendium: the number of the species. */
  petId: string;
  source: PetProfileSource;
  /** The tapped pet, shown while its profile loads. */
  pet?: MyPetView | undefined;
}

export const petProfileRoute: PageRouteDef<PetProfileRouteArgs> = {
  prefix: '/',
  name: 'pet_profile_page',
  page: () => import('./profile/PetProfilePage'),
  readArgs: ({ query, extra }) => {
    // The key must match the one in openPetProfile. A missing or unknown value becomes "other",
    // for which loadPets returns no pets.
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
