/*
 * Keeps the pets of one source, the selected id and the state of feeding, and carries out what the
 * user does with a pet. Pets and foods load separately; getters derive the selected pet, its
 * favourites and the chosen food on each read. Feeding, carrying and renaming pass through settle,
 * which waits for the server and, after a lost answer, reloads both lists to find out what
 * happened. A success is then written into the pets by changePets.
 */
import { petClient } from '#/data/clients';
import { ErrorCode, isRefusal } from '#/data/errors';
import { LoadOrder } from '#/data/LoadOrder';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import {
  failedViewStateFromError,
  newInitialViewState,
  newLoadingViewState,
  newSuccessViewState,
  type ViewState,
  wrapAsViewState,
} from '#/data/viewState';
import { tellChange } from '#/services/changes';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showTextToast } from '#/widgets/toast/toasts';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import type { PetProfileSource } from '../routes';
import { markPetAsOld } from '../shared/petCalls';
import { findMovingPortrait, type MyPetView } from '../shared/petViews';
import { carryPet } from './carryPet';
import {
  type Food,
  type FoodChoice,
  findChosenFood,
  isEaten,
  listFavorites,
  listFoods,
  planFeeding,
  takeOne,
} from './feeding';
import { loadPets } from './loadPets';

const callOptions = { timeoutMs: onceOnlyTimeoutMs };

interface PetProfileArgs {
  petId: string;
  source: PetProfileSource;
  /** Shown until all pets are loaded, or if that fails. */
  pet?: MyPetView | undefined;
}

/** The pets of one source with the selected one, and the actions for it. */
export class PetProfileViewModel extends PagedListViewModel<MyPetView[]> {
  readonly source: PetProfileSource;
  selectedPetId: string;
  /**
   * Kept apart from viewState, because earlier pets can stay on show after a failed load. PetStage
   * then still offers the strip with its retry button.
   */
  hasLoadFailed = false;
  isPosterShown = false;
  /** True while the backpack is open. */
  isFeeding = false;
  foods: ViewState<Food[]> = newInitialViewState();
  /**
   * Undefined means that the user hasn't chosen yet. A choice cleared by a second tap is stored as
   * a different value, so keep the two apart.
   */
  foodChoice: FoodChoice;
  /** The food that the selected pet is eating. Undefined when the animation has ended. */
  meal: Food | undefined;
  protected override readonly hasFailureToast = true;
  /**
   * A reload can bring the selected pet again with isNew still set. This set limits the call to
   * one for each pet and model.
   */
  private readonly seenPetIds = new Set<string>();
  private readonly foodLoads = this.track(new LoadOrder());

  constructor({ petId, source, pet }: PetProfileArgs) {
    super();
    this.source = source;
    this.selectedPetId = petId;
    // With one pet in the list, reloadPets shows no loading state and the page can draw the pet at
    // once.
    if (pet) this.viewState = newSuccessViewState([pet]);
  }

  override onStart(): void {
    void this.reloadPets();
    if (this.source === 'myPets') void this.loadFoods();
  }

  get pets(): MyPetView[] {
    return this.viewState.data ?? [];
  }

  get selectedPet(): MyPetView | undefined {
    return this.findPet(this.selectedPetId);
  }

  /** The selected pet's favourite foods in the backpack. */
  get favorites(): Food[] {
    const { selectedPet } = this;
    return selectedPet ? listFavorites(selectedPet, this.foods.data ?? []) : [];
  }

  get chosenFood(): Food | undefined {
    return findChosenFood(this.favorites, this.foodChoice);
  }

  readonly reloadPets = (): Promise<void> => {
    this.hasLoadFailed = false;
    return this.reloadViewState({ showLoading: this.pets.length === 0 });
  };

  protected load(): Promise<MyPetView[]> {
    return loadPets(this.source, this.selectedPetId);
  }

  /**
   * The pets must be stored first, since selectedPet is looked up in them.
   */
  override setViewStateSuccess(pets: MyPetView[]): void {
    this.hasLoadFailed = false;
    super.setViewStateSuccess(pets);
    this.noteSelectedPetAsSeen();
  }

  protected override handleLoadError(error: unknown): void {
    this.hasLoadFailed = true;
    super.handleLoadError(error);
    this.notify();
  }

  /**
   * Choice and meal belong to the previous pet. The poster setting stays, so the next pet opens in
   * the same view.
   */
  select(petId: string): void {
    this.selectedPetId = petId;
    this.foodChoice = undefined;
    this.meal = undefined;
    this.noteSelectedPetAsSeen();
    this.notify();
  }

  /**
   * The poster removes the living pet and its eating animation. A meal left here would bring the
   * animation back on return.
   */
  showPoster(isPosterShown: boolean): void {
    this.isPosterShown = isPosterShown;
    this.meal = undefined;
    this.notify();
  }

  private noteSelectedPetAsSeen(): void {
    const { selectedPet } = this;
    if (!selectedPet?.isNew || this.seenPetIds.has(selectedPet.petId)) return;
    this.seenPetIds.add(selectedPet.petId);
    void markPetAsOld(selectedPet.petId);
  }

  /** Resolves with true if the user carries the pet now. */
  async carry({ petId, isEquipped }: MyPetView): Promise<boolean> {
    const carriedId = isEquipped ? '' : petId;
    // The outcome counts as reached if the reloaded flag differs from the one before the call. The
    // "|| undefined" matters: settle takes only undefined as a failure, while false would be a
    // success that means "the user declined".
    const { data: hasChanged } = await awaitViewStateWithToast(
      this.settle(
        petId,
        carryPet(carriedId),
        () => this.findPet(petId)?.isEquipped !== isEquipped || undefined,
      ),
    );
    // Runs before changePets, while the flags can still show which pet was carried until now. That
    // pet changes too when another takes its place.
    for (const pet of this.pets) if (pet.isEquipped) tellChange('pet', pet.petId);
    if (!hasChanged) return false;
    // Goes through all pets, since at most one is carried. If the cat was carried and the fox is
    // picked, the fox gets true and the cat false.
    this.changePets((pet) => ({ ...pet, isEquipped: pet.petId === carriedId }));
    if (isEquipped) showTextToast('取消携带');
    return !isEquipped;
  }

  openBackpack(): void {
    this.isFeeding = true;
    this.isPosterShown = false;
    this.foodChoice = undefined;
    if (this.foods.state === 'failed') void this.loadFoods();
    this.notify();
  }

  readonly closeBackpack = (): void => {
    this.isFeeding = false;
    this.notify();
  };

  /** A second tap on the chosen food clears the choice. */
  chooseFood({ itemTypeId }: Food): void {
    // Compares with chosenFood and not with foodChoice, so that a tap on the food selected by
    // default clears it too.
    this.foodChoice = this.chosenFood?.itemTypeId === itemTypeId ? '' : itemTypeId;
    this.notify();
  }

  readonly loadFoods = async (): Promise<void> => {
    // A later call makes isNewest return false here, so a slow old answer can't overwrite a newer
    // list.
    const isNewest = this.foodLoads.begin();
    if (!this.foods.data) this.foods = newLoadingViewState();
    this.notify();
    const foods = await wrapAsViewState(
      petClient()
        .callListBackpackItems({})
        .then(({ items }) => listFoods(items)),
    );
    // After a failure, keep the earlier list.
    if (!isNewest() || (foods.state === 'failed' && this.foods.data)) return;
    this.foods = foods;
    this.notify();
  };

  /**
   * One button serves several steps: the first tap opens the backpack, a tap after a failed load
   * tries again, and a tap during the first load does nothing. Only then is a meal planned.
   */
  async feed(pet: MyPetView): Promise<void> {
    if (!this.isFeeding) return this.openBackpack();
    if (this.foods.state === 'failed') return this.loadFoods();
    if (!this.foods.data) return;
    const step = planFeeding(pet, this.favorites, this.foodChoice);
    if (step.kind === 'feed') return this.giveFood(pet, step.food);
    showTextToast(step.message);
    if (step.kind === 'leave') this.closeBackpack();
  }

  private async giveFood({ petId, species }: MyPetView, food: Food): Promise<void> {
    const { itemTypeId } = food;
    const meal = petClient().callFeedPet({ itemTypeId, petId }, callOptions);
    // Once the reloaded backpack shows the food as eaten, the reloaded vitality is the result. A
    // vitality of 0 is still a success, as only undefined means failure.
    const { state, data, code, message } = await this.settle(
      petId,
      meal.then(({ pet }) => pet?.vitality ?? 0),
      () => (isEaten(food, this.foods.data) ? this.findPet(petId)?.vitality : undefined),
    );
    if (state !== 'success') {
      showTextToast(code === ErrorCode.network ? '喂养失败' : `喂养失败：${message}`);
      return;
    }
    this.foods = newSuccessViewState(takeOne(food, this.foods.data));
    // The user may have selected another pet during the call. The fed pet still gets its new
    // vitality, but the animation must not play on the other one.
    if (petId === this.selectedPetId) this.meal = food;
    const portraitUrl = findMovingPortrait(species.assets, data);
    this.changePet(petId, { vitality: data, portraitUrl });
  }

  readonly endMeal = (): void => {
    this.meal = undefined;
    this.notify();
  };

  /** Resolves with true if the pet was renamed. */
  async rename({ petId }: MyPetView, nickname: string): Promise<boolean> {
    const request = { petId, nickname, markAsOld: false };
    const { state } = await awaitViewStateWithToast(
      this.settle<unknown>(
        petId,
        petClient().callUpdatePet(request, callOptions),
        () => this.findPet(petId)?.nickname === nickname || undefined,
      ),
    );
    if (state !== 'success') return false;
    showTextToast('更改成功');
    this.changePet(petId, { nickname });
    return true;
  }

  /**
   * Waits for an action. After a lost answer, reloads the pets and the food, and `findOutcome` decides whether the
   * action has succeeded.
   */
  private async settle<Outcome>(
    petId: string,
    action: Promise<Outcome>,
    findOutcome: () => Outcome | undefined,
  ): Promise<ViewState<Outcome>> {
    try {
      return newSuccessViewState(await action);
    } catch (error) {
      // Both lists reload after any error, but a refusal is already a clear answer and needs no
      // waiting. Otherwise findOutcome must not run before the reload, or it would judge by the
      // old data.
      const look = Promise.all([this.refreshQuietly(), this.loadFoods()]);
      if (!isRefusal(error)) await look;
      const outcome = isRefusal(error) ? undefined : findOutcome();
      return outcome === undefined ? failedViewStateFromError(error) : newSuccessViewState(outcome);
    } finally {
      // Told after failures as well, since the server may have acted although no answer came.
      tellChange('pet', petId);
    }
  }

  private findPet(wantedId: string): MyPetView | undefined {
    return this.pets.find(({ petId }) => petId === wantedId);
  }

  private changePet(petId: string, changes: Partial<MyPetView>): void {
    this.changePets((pet) => (pet.petId === petId ? { ...pet, ...changes } : pet));
  }

  private changePets(change: (pet: MyPetView) => MyPetView): void {
    // Calls the inherited method on purpose: a local change is no successful load, so it must not
    // clear hasLoadFailed.
    super.setViewStateSuccess(this.pets.map(change));
    // A running load may have started before the change.
    if (this.isBusy) void this.refresh();
  }
}
