import { timestampDate, timestampMs } from '@bufbuild/protobuf/wkt';
import { coordinateFromLatLngMessage, type GeoPoint } from '#/platform/location/geoPoint';
import type { CampaignItem } from '#/post/shared/campaignItem';
import type { PostTagConfig_Item } from '#/proto/gen/peltra/config_pb';
import type {
  Chest,
  Config,
  EventOpenChest,
  PetRefreshPoint,
  PetRefreshPoint_Revealed,
} from '#/proto/gen/pet_pb';
import { DateDisplayFormat, formatDateWithPattern } from '#/widgets/format/dateTime';

interface MapItem {
  id: string;
  position: GeoPoint;
}

interface FindItem extends MapItem {
  /** The content that the user got. */
  loot?: string | undefined;
}

export interface PetMapItem extends FindItem {
  kind: 'pet';
  /** The pictures of the two rarest pets that may be here, or of the pet that was found. */
  mapPictures: string[];
  /** The pictures for a user who is near. */
  idlePictures: string[];
  found: PetRefreshPoint_Revealed | undefined;
}

export interface ChestMapItem extends FindItem {
  kind: 'chest';
  picture: string;
  /** The possible content. */
  possibility: string;
  /** The time when the chest is filled again. Undefined for a full one. */
  emptyUntil?: Date | undefined;
}

export interface PostMapItem extends MapItem {
  kind: 'post';
  campaignTitle: string;
  campaignId: string;
  tagIconUrl: string;
}

/** A pet or a chest that the user can find on their way. */
export type Find = PetMapItem | ChestMapItem;
export type TogetherMapItem = Find | PostMapItem;

interface FindFacts {
  name: string;
  /** The size and the layer of its marker. Markers of higher layers cover others. */
  size: { width: number; height: number };
  layer: number;
  picture: string | undefined;
  /** True if a card would tell no more than the marker. */
  isSecret: boolean;
  /** True if the user can't get anything more from it. */
  isTaken: boolean;
  /** The time when it disappears, in milliseconds. */
  leavesAt: number;
  /** The texts of its card. */
  title: string;
  text: string;
}

/** Returns everything that differs between the kinds of finds. */
export function describeFind(find: Find): FindFacts {
  if (find.kind === 'chest') {
    return {
      name: '宝箱',
      size: { width: 30, height: 58 },
      layer: 0,
      picture: find.picture,
      isSecret: false,
      isTaken: find.emptyUntil !== undefined,
      leavesAt: Infinity,
      ...tellOfChest(find),
    };
  }
  const { mapPictures, found } = find;
  const name = found?.petSpecies?.name ?? '';
  return {
    name: name || '躲起来的幻兽',
    size: { width: mapPictures.length === 2 ? 60 : 40, height: 68 },
    layer: 1,
    picture: mapPictures[0],
    isSecret: !found,
    isTaken: found !== undefined,
    leavesAt: found?.disappearTime ? timestampMs(found.disappearTime) : Infinity,
    title: found ? `是${name}！` : '草丛里有动静',
    text: found ? '点一下，看看它' : '点一下，看看是哪只幻兽',
  };
}

function tellOfChest({ loot, emptyUntil, possibility }: ChestMapItem) {
  if (loot) return { title: '宝箱打开了', text: `${loot}，已经放进背包` };
  if (!emptyUntil)
    return { title: '身边有个宝箱', text: possibility && `里面可能有${possibility}` };
  const time = formatDateWithPattern(emptyUntil, DateDisplayFormat.hourOnly);
  return { title: '这个宝箱空了', text: `${time} 以后再来看看` };
}

export const describeItem = (item: TogetherMapItem): Pick<FindFacts, 'name' | 'size' | 'layer'> =>
  item.kind === 'post'
    ? { name: item.campaignTitle, size: { width: 140, height: 66 }, layer: 2 }
    : describeFind(item);

/** Returns undefined for a point without a position. */
export function newPetRefreshPointMapItem(refreshPoint: PetRefreshPoint): PetMapItem | undefined {
  const { id, locationGcj02, choice } = refreshPoint;
  if (!locationGcj02) return undefined;
  const found = choice.case === 'revealed' ? choice.value : undefined;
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
    found,
  };
}

/** Returns undefined for a chest without a position. */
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

/** Returns undefined for a campaign without a position. */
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
