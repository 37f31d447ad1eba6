/*
 * Holds the state behind the pet home page: the selected tab, and one list model each for pets,
 * backpack and compendium. The list models supply the loading, while their base classes handle
 * paging and view state. Selecting a tab or calling `refreshTab` reloads the selected list alone.
 * The pet and compendium models also open the profile page, and hand it the view they already
 * have.
 */
import { petClient } from '#/data/clients';
import type { ListBackpackItemsResponse_Item, PetAssets } from '#/proto/gen/pet_pb';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { CursorPagedViewModel } from '#/widgets/viewModel/CursorPagedViewModel';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { openPetProfile } from '../routes';
import {
  type Compendium,
  findEquippedPetId,
  loadCompendium,
  markPetAsOld,
} from '../shared/petCalls';
import {
  buildCompendiumEntryView,
  buildMyPetView,
  type MyPetView,
  type PetSpeciesView,
} from '../shared/petViews';
import { loadPetConfig } from '../shared/togetherConfig';
import { prefetchPictures } from './prefetchPictures';

export type PetHomeTab = 'myPet' | 'myBag' | 'myCompendium';

export class PetHomeViewModel extends BaseViewModel {
  selectedTab: PetHomeTab = 'myPet';
  readonly lists = {
    myPet: this.track(new MyPetsViewModel()),
    myBag: this.track(new BackpackViewModel()),
    myCompendium: this.track(new CompendiumViewModel()),
  };

  readonly selectPetHomeTab = (tab: PetHomeTab): void => {
    // A tap on the selected tab does not reload it.
    if (tab === this.selectedTab) return;
    this.selectedTab = tab;
    this.notify();
    // Must follow the assignment, since `refreshTab` reads `selectedTab` to pick the list.
    this.refreshTab();
  };

  /** Reloads the tab and keeps its content until the answer arrives. */
  readonly refreshTab = (): void => {
    void this.lists[this.selectedTab].refresh();
  };
}

export class MyPetsViewModel extends CursorPagedViewModel<MyPetView> {
  protected override readonly hasFailureToast = true;

  /** Opening a new pet also removes its "new" mark. */
  readonly openPet = (pet: MyPetView): void => {
    const { petId } = pet;
    // A changed copy, since `replacePet` finds the old object by identity. The list and the
    // profile page both get this copy.
    const seenPet = { ...pet, isNew: false };
    if (pet.isNew) {
      // Not awaited: the mark disappears and the profile opens without waiting for the server.
      void markPetAsOld(petId);
      this.replacePet(pet, seenPet);
    }
    void openPetProfile({ petId, source: 'myPets', pet: seenPet });
  };

  /**
   * Joins three sources into the views of one page. They are requested in parallel, and if one of
   * them fails, the whole page fails.
   */
  protected async fetchPage(cursor: string, limit: number) {
    // A refresh loads as many pets as are shown, to keep the scroll position.
    const shownCount = cursor ? 0 : (this.viewState.data?.items.length ?? 0);
    // With 40 pets shown and a limit of 20, a refresh asks for 40. With a cursor, the shown count
    // is taken as 0, so the next page asks for 20.
    const pagination = { cursor, limit: Math.max(limit, shownCount) };
    const [equippedPetId, config, { pets, nextCursor }] = await Promise.all([
      findEquippedPetId(),
      loadPetConfig(),
      petClient().callListMyPets({ pagination }),
    ]);
    // Pets without species or assets yield undefined addresses, which `prefetchPictures` skips.
    prefetchPictures(pets.flatMap(({ species }) => listPortraits(species?.assets)));
    return { items: pets.map((pet) => buildMyPetView(pet, config, equippedPetId)), nextCursor };
  }

  /**
   * Compares by identity, so `old` must be the object from the shown list. If a refresh has
   * replaced that object meanwhile, nothing matches and the pets stay as they are.
   */
  private replacePet(old: MyPetView, changed: MyPetView): void {
    const shown = this.viewState.data;
    if (!shown) return;
    const items = shown.items.map((pet) => (pet === old ? changed : pet));
    this.setViewStateSuccess({ ...shown, items });
  }
}

/**
 * The order counts: `prefetchPictures` loads one at a time, so the animated portraits of a pet
 * come before its still ones.
 */
const listPortraits = (assets: PetAssets | undefined) => [
  assets?.animatedPortrait,
  assets?.sadAnimatedPortrait,
  assets?.happyAnimatedPortrait,
  assets?.portraitNormal,
  assets?.portraitHappy,
  assets?.portraitSad,
];

export class BackpackViewModel extends PagedListViewModel<ListBackpackItemsResponse_Item[]> {
  protected override readonly hasFailureToast = true;

  protected async load() {
    const { items } = await petClient().callListBackpackItems();
    return items;
  }
}

export class CompendiumViewModel extends PagedListViewModel<Compendium> {
  protected override readonly hasFailureToast = true;

  readonly openSpecies = (species: PetSpeciesView): void => {
    // The compendium has species, not pets, so the profile page gets a view built from the
    // species, including its `petId`.
    const pet = buildCompendiumEntryView(species);
    void openPetProfile({ petId: pet.petId, source: 'compendium', pet });
  };

  protected load() {
    return loadCompendium();
  }
}
