import { timestampDate, timestampMs } from '@bufbuild/protobuf/wkt';
import { coordinateFromLatLngMessage, type GeoPoint } from '#/platform/location/geoPoint';
import type { CampaignItem } from '#/post/shared/campaignItem';
import type { PostTagConfig_Item } from '#/proto/gen/peltra/config_pb';
import type {
  Chest,
  Config,
  EventOpenChest,
  PetRefreshPoint,
  PetSpecies,
} from '#/proto/gen/pet_pb';

interface MapItem {
  id: string;
  position: GeoPoint;
}

export interface PetMapItem extends MapItem {
  kind: 'pet';
  /** Of those who may hide there, the rarest two; one picture of a pet that has been found. */
  mapPictures: string[];
  /** For somebody who is near. */
  idlePictures: string[];
  refreshPoint: PetRefreshPoint;
}

export interface ChestMapItem extends MapItem {
  kind: 'chest';
  picture: string;
  /** What may be in it. */
  possibility: string;
  /** What the person got out of it. */
  loot?: string | undefined;
  /** When it is full again; none for a full one. */
  emptyUntil?: Date | undefined;
}

export interface PostMapItem extends MapItem {
  kind: 'post';
  campaignTitle: string;
  campaignId: string;
  tagIconUrl: string;
}

/** What people come upon on their way. */
export type Find = PetMapItem | ChestMapItem;
export type TogetherMapItem = Find | PostMapItem;

const isPetRefreshPointRevealed = ({ choice }: PetRefreshPoint): boolean =>
  choice.case === 'revealed';

/** None before the pet has shown itself. */
export const findRevealedSpecies = ({ refreshPoint }: PetMapItem): PetSpecies | undefined =>
  refreshPoint.choice.case === 'revealed' ? refreshPoint.choice.value.petSpecies : undefined;

/** There is nothing left for the person. */
export const isTaken = (find: Find): boolean =>
  find.kind === 'pet'
    ? isPetRefreshPointRevealed(find.refreshPoint)
    : find.emptyUntil !== undefined;

/** A pet that was found leaves its place after a while. */
export function isGone(find: Find, now: number): boolean {
  const { choice } = find.kind === 'pet' ? find.refreshPoint : {};
  const end = choice?.case === 'revealed' && choice.value.disappearTime;
  return end ? timestampMs(end) <= now : false;
}

/** Nothing for a point without a place. */
export function newPetRefreshPointMapItem(refreshPoint: PetRefreshPoint): PetMapItem | undefined {
  const { id, locationGcj02, choice } = refreshPoint;
  if (!locationGcj02) return undefined;
  const candidates =
    choice.case === 'revealed'
      ? [choice.value.petSpecies]
      : (choice.value?.petPossibilities ?? [])
          .map(({ petSpecies }) => petSpecies)
          .sort((one, other) => (other?.rarity ?? 0) - (one?.rarity ?? 0))
          .slice(0, 2);
  const assets = candidates.flatMap((species) => species?.assets ?? []);
  return {
    kind: 'pet',
    id,
    position: coordinateFromLatLngMessage(locationGcj02),
    mapPictures: assets.map(({ pictureOnMap }) => pictureOnMap),
    idlePictures: assets.map(({ pictureInIdle }) => pictureInIdle),
    refreshPoint,
  };
}

/** Nothing for a chest without a place. */
export function newChestMapItem(chest: Chest, { itemTypes }: Config): ChestMapItem | undefined {
  const { id, locationGcj02, choice, possibilities } = chest;
  if (!locationGcj02) return undefined;
  const possible = possibilities.flatMap(
    ({ itemTypeId }) => itemTypes.find((itemType) => itemType.id === itemTypeId) ?? [],
  );
  const pictures = possible
    .flatMap((itemType) => (itemType.choice.case === 'vitalityItem' ? itemType.choice.value : []))
    .find(({ assets }) => assets)?.assets;
  const emptyUntil = choice.case === 'notAvailable' ? choice.value.nextAvailableTime : undefined;
  return {
    kind: 'chest',
    id,
    position: coordinateFromLatLngMessage(locationGcj02),
    picture:
      (emptyUntil ? pictures?.pictureOfFruitlessTrees : pictures?.pictureOfFruitTrees) ||
      (chest.assets?.pictureOnMap ?? ''),
    possibility: possible.map(({ name }) => name).join('、'),
    emptyUntil: emptyUntil && timestampDate(emptyUntil),
  };
}

export const describeLoot = ({ items }: EventOpenChest): string =>
  items.map(({ itemType, number }) => `${itemType?.name ?? ''}×${number}`).join('、');

/** Nothing for a campaign without a place. */
export function buildPostMapItem(
  { post, campaign }: CampaignItem,
  tags: readonly PostTagConfig_Item[],
): PostMapItem | undefined {
  const location = post.poi?.locationGcj02;
  if (!location) return undefined;
  return {
    kind: 'post',
    id: post.id,
    position: coordinateFromLatLngMessage(location),
    campaignTitle: campaign.title,
    campaignId: campaign.id,
    tagIconUrl: tags.find(({ id }) => id === post.tagIds[0])?.iconImageUrl ?? '',
  };
}
