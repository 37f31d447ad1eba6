import { petClient } from '#/data/clients';
import { ApiCallError } from '#/data/errors';
import { wrapAsViewState } from '#/data/viewState';
import { navigation } from '#/navigation/navigator';
import { toWgs84Message } from '#/platform/location/datum';
import type { Coordinates } from '#/platform/location/geoPoint';
import { isEmptyTrackPoint, type TrackPoint } from '#/platform/location/trackPoint';
import { findWalkingWay } from '#/platform/map/findWalkingWay';
import type { MapViewController } from '#/platform/map/MapViewController';
import type { Padding } from '#/platform/map/mapEngine';
import { openPostDetail } from '#/post/routes';
import type { EventNearbyAttachablePoints_Point, EventOpenChest } from '#/proto/gen/pet_pb';
import { tellChange } from '#/services/changes';
import type { TogetherLiveSession } from '#/together/live/shared/TogetherLiveSession';
import { loadPetConfig } from '#/together/pet/shared/togetherConfig';
import type { WorkoutWatch } from '#/together/recording/shared/workoutWatch';
import type { RouteMapModel } from '#/together/route/shared/map/RouteMapModel';
import { usedRoute } from '#/together/route/shared/routeChoice';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showTextToast } from '#/widgets/toast/toasts';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { chooseActionItem, isNear, metresTo } from '../chooseActionItem';
import { showFoundPet } from '../foundPetDialog';
import { MapItemGroups } from '../MapItemGroups';
import {
  type ChestMapItem,
  describeFind,
  describeLoot,
  type Find,
  newChestMapItem,
  newPetRefreshPointMapItem,
  type PetMapItem,
  type PostMapItem,
  type TogetherMapItem,
} from '../mapItems';
import { fetchMapPosts } from '../mapPosts';

const focusMs = 10_000;
/** For a longer distance, no way is searched. */
const maxWalkMetres = 20_000;
const closestZoom = 20;
const zoomStep = 2;

const findTopPageId = () => navigation.getPages().at(-1)?.id;

/** The user's walk to a find that was out of reach. */
export interface WalkToFind {
  target: Find;
  /** From the user to the find. Undefined while loading, and if there is no path. */
  way?: readonly Coordinates[];
}

/** The parts of the page that contains the map. */
export interface MapPage {
  readonly map: MapViewController;
  readonly routes: Pick<RouteMapModel, 'routesAround' | 'subscribe'>;
  readonly play: WorkoutWatch;
  readonly live: TogetherLiveSession;
  /** The covered parts of the map at each edge. */
  readonly padding: Padding;
  /** Follows the user during a workout. */
  readonly camera: { lookAround(): void; returnToPerson(): void };
}

/** The campaigns, pets and chests on the map, and the actions for them. */
export class TogetherMapItems extends BaseViewModel {
  readonly groups: MapItemGroups;
  nearIds: ReadonlySet<string> = new Set();
  focusedId: string | undefined;
  walk: WalkToFind | undefined;
  /** The find that the user can open now. */
  private actionItem: Find | undefined;
  private readonly finds = new Map<string, Find>();
  private posts: readonly PostMapItem[] = [];
  private isAskingForPosts = false;
  private hasAskedForPosts = false;
  /** The content of opened chests, by their id. */
  private readonly loot = new Map<string, string>();
  /** Finds that the user has opened or dismissed. */
  private readonly letGoIds = new Set<string>();
  private isBusy = false;
  private focusEnd: ReturnType<typeof setTimeout> | undefined;

  constructor(readonly page: MapPage) {
    super();
    this.groups = new MapItemGroups(page.map);
  }

  override onStart(): void {
    const { live, play, map, routes } = this.page;
    this.track(this.groups).onStart();
    this.track(routes.subscribe(() => this.giveWay()));
    this.track(live.attachablePoints.listen((point) => void this.onAttachablePointEvent(point)));
    this.track(live.openedChests.listen((event) => this.showLoot(event)));
    this.track(live.isSharing.subscribe(() => this.showItems()));
    this.track(play.position.subscribe(() => this.followPosition()));
    this.track(play.status.subscribe(() => this.followStatus()));
    this.track(usedRoute.subscribe(() => this.followRoute()));
    // The map is visible again.
    this.track(map.drawings.listen((isDrawn) => isDrawn && this.followRoute()));
    this.track(map.taps.listen(() => this.letGo()));
    this.track(() => clearTimeout(this.focusEnd));
    this.followRoute();
  }

  /** During a workout, the markers are hidden. */
  get hasMarkers(): boolean {
    return this.page.play.status.getValue() !== 'ongoing';
  }

  /** The find for the card. Undefined for a secret pet with a marker, since the card would tell nothing more. */
  get offer(): Find | undefined {
    const find = this.actionItem;
    return find && !(this.hasMarkers && describeFind(find).isSecret) ? find : undefined;
  }

  readonly handleMapItemTap = async (item: TogetherMapItem, groupSize = 1): Promise<void> => {
    const { map } = this.page;
    if (groupSize > 1) {
      const zoom = Math.min(map.cameraPosition.zoom + zoomStep, closestZoom);
      map.moveCamera({ target: item.position, zoom });
      return;
    }
    if (this.isBusy) return;
    this.isBusy = true;
    await this.runMapItemAction(item);
    this.isBusy = false;
  };

  /**
   * Reloads the campaigns, since some have started and others are new. Skipped when they are hidden: during a workout
   * and with a route in use.
   */
  readonly refreshPosts = (): void => {
    if (!this.isRecording && !usedRoute.getValue()) void this.loadMapPostItems();
  };

  readonly giveUpWalk = (): void => {
    this.walk = undefined;
    this.endFocus();
    this.showItems();
  };

  private async runMapItemAction(item: TogetherMapItem): Promise<void> {
    if (item.kind === 'post') {
      void openPostDetail({ postId: item.id, campaignId: item.campaignId });
      return;
    }
    const position = this.findPosition();
    if (!position) return;
    if (!isNear(item, position)) this.headFor(item, position);
    else if (item.kind === 'pet') await this.revealNearbyPetPoint(item, position);
    else this.selectNearbyChest(item);
  }

  private async revealNearbyPetPoint(item: PetMapItem, position: Coordinates): Promise<void> {
    let pet = item;
    if (!pet.found) {
      const pageBefore = findTopPageId();
      const request = { petRefreshPointId: item.id, locationWgs84: toWgs84Message(position) };
      const revealing = petClient().callRevealPetRefreshPoint(request);
      revealing.catch((error) => {
        const hasLeft = error instanceof ApiCallError && error.httpStatus === 404;
        if (hasLeft) this.removeFinds([item]);
      });
      const { data } = await awaitViewStateWithToast(wrapAsViewState(revealing));
      tellChange('pet', item.id);
      const revealed = data?.petRefreshPoint && newPetRefreshPointMapItem(data.petRefreshPoint);
      if (!revealed || this.isDisposed) return;
      pet = revealed;
      this.putFind(pet);
      // The user has opened another page meanwhile. The pet's card stays on the map.
      if (findTopPageId() !== pageBefore) return;
    }
    this.dismiss(pet.id);
    if (pet.found?.petSpecies) void showFoundPet(pet.found.petSpecies);
  }

  /** Chests open by themselves. The first tap shows the content, and the second one dismisses it. */
  private selectNearbyChest(chest: ChestMapItem): void {
    if (this.actionItem?.id === chest.id) {
      this.dismiss(chest.id);
      return;
    }
    this.actionItem = chest;
    this.notify();
  }

  private headFor(target: Find, position: Coordinates): void {
    this.walk = { target };
    this.focusedId = target.id;
    clearTimeout(this.focusEnd);
    this.focusEnd = setTimeout(() => this.endFocus(), focusMs);
    this.showWay([position, target.position]);
    this.showItems();
    if (metresTo(target, position) < maxWalkMetres) {
      void this.searchWalkingRouteToPoint(position, target);
    }
  }

  private async searchWalkingRouteToPoint(from: Coordinates, target: Find): Promise<void> {
    const { data: found } = await wrapAsViewState(findWalkingWay(from, target.position));
    if (this.walk?.target.id !== target.id || this.isDisposed) return;
    if (!found?.points.length) {
      showTextToast('没有找到走过去的路');
      return;
    }
    const way = [from, ...found.points, target.position];
    this.walk = { target, way };
    if (this.focusedId === target.id) this.showWay(way);
    this.notify();
  }

  private showWay(points: readonly Coordinates[]): void {
    const { camera, map, padding } = this.page;
    camera.lookAround();
    map.showAll(points, padding);
  }

  private endFocus(): void {
    clearTimeout(this.focusEnd);
    this.focusedId = undefined;
    this.notify();
  }

  /** Called for a tap on the map itself. */
  private letGo(): void {
    if (this.offer) this.dismiss(this.offer.id);
    if (!this.focusedId) return;
    this.endFocus();
    if (this.isRecording) this.page.camera.returnToPerson();
  }

  private dismiss(id: string): void {
    this.letGoIds.add(id);
    if (this.actionItem?.id === id) this.actionItem = undefined;
    this.updateReach();
    this.notify();
  }

  private async onAttachablePointEvent({ choice }: EventNearbyAttachablePoints_Point) {
    if (choice.case === 'petRefreshPoint') this.putFind(newPetRefreshPointMapItem(choice.value));
    if (choice.case === 'chest') {
      this.putFind(newChestMapItem(choice.value, await loadPetConfig()));
    }
  }

  private putFind(find: Find | undefined): void {
    // The workout may have ended before the answer came.
    if (!find || !this.isRecording) return;
    const { id } = find;
    const known = this.finds.get(id);
    if (known && describeFind(known).isTaken && !describeFind(find).isTaken) {
      // The chest or pet is available again.
      this.letGoIds.delete(id);
      this.loot.delete(id);
    }
    this.finds.set(id, { ...find, loot: this.loot.get(id) });
    this.showItems();
  }

  /** The event may arrive before the chest itself. */
  private showLoot(event: EventOpenChest): void {
    const { chestId } = event;
    this.loot.set(chestId, describeLoot(event));
    const chest = this.finds.get(chestId);
    if (chest) this.putFind(chest);
    tellChange('pet', chestId);
  }

  /** Pets and chests appear only during a workout. */
  private followStatus(): void {
    if (!this.isRecording) {
      this.finds.clear();
      this.loot.clear();
      this.letGoIds.clear();
    }
    this.showItems();
  }

  private followPosition(): void {
    if (!this.findPosition()) return;
    if (!this.hasAskedForPosts) this.followRoute();
    const now = Date.now();
    this.giveWay();
    const gone = [...this.finds.values()].filter((find) => describeFind(find).leavesAt <= now);
    if (gone.length > 0) this.removeFinds(gone);
    else this.updateReach();
  }

  /** The cards of campaigns must not cover routes and the user's avatar. */
  private giveWay(): void {
    if (this.posts.length === 0 || !this.hasMarkers) return;
    const tracks = this.page.routes.routesAround.map(({ route }) => route.track);
    const position = this.findPosition();
    this.groups.giveWay(tracks, position ? [position] : []);
  }

  private removeFinds(finds: readonly Find[]): void {
    for (const { id } of finds) this.finds.delete(id);
    this.showItems();
  }

  private followRoute(): void {
    this.showItems();
    if (!usedRoute.getValue() && this.posts.length === 0) void this.loadMapPostItems();
  }

  private async loadMapPostItems(): Promise<void> {
    const position = this.findPosition();
    if (!position || this.isAskingForPosts) return;
    this.hasAskedForPosts = true;
    this.isAskingForPosts = true;
    const { data } = await wrapAsViewState(fetchMapPosts(position));
    this.isAskingForPosts = false;
    if (!data || this.isDisposed) return;
    this.posts = data;
    this.giveWay();
    this.showItems();
  }

  /** Campaigns are hidden while a route is in use. Pets and chests are always shown. */
  private showItems(): void {
    const posts = usedRoute.getValue() ? [] : this.posts;
    this.updateReach();
    this.groups.show([...this.listFinds(), ...posts], this.walk?.target.id);
    this.notify();
  }

  /** Notifies only if something has changed, since it is called for each position. */
  private updateReach(): void {
    const position = this.findPosition();
    const finds = this.listFinds();
    const near = position ? finds.filter((find) => isNear(find, position)) : [];
    const nearIds = near.map(({ id }) => id);
    const actionItem = chooseActionItem(near, {
      currentId: this.actionItem?.id,
      letGoIds: this.letGoIds,
      position,
    });
    const { walk } = this;
    const isWalkOver =
      walk && !finds.some(({ id }) => id === walk.target.id && !nearIds.includes(id));
    const isSame = nearIds.join() === [...this.nearIds].join() && actionItem === this.actionItem;
    if (isSame && !isWalkOver) return;
    this.nearIds = new Set(nearIds);
    this.actionItem = actionItem;
    if (isWalkOver) this.walk = undefined;
    this.notify();
  }

  /** Empty if the user doesn't share their position. */
  listFinds(): Find[] {
    return this.page.live.isSharing.getValue() ? [...this.finds.values()] : [];
  }

  private get isRecording(): boolean {
    return this.page.play.status.getValue() !== 'none';
  }

  private findPosition(): TrackPoint | undefined {
    const position = this.page.play.position.getValue();
    return isEmptyTrackPoint(position) ? undefined : position;
  }
}
