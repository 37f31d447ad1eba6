/*
 * Builds map items by hand and shows them as markers and as cards. Pets go through a protobuf
 * message and newPetRefreshPointMapItem, while chests and the campaign are plain literals. The
 * marker and card examples differ just in the item and a few flags, and they share one tap handler
 * that shows a toast.
 */
import { create } from '@bufbuild/protobuf';
import { GeoPoint } from '#/platform/location/geoPoint';
import { PetRefreshPointSchema } from '#/proto/gen/pet_pb';
import { FindCard } from '#/together/finds/FindCard';
import {
  type ChestMapItem,
  newPetRefreshPointMapItem,
  type PetMapItem,
  type PostMapItem,
} from '#/together/finds/mapItems';
import { MapItemMarkerView } from '#/together/finds/markers';
import { showTextToast } from '#/widgets/toast/toasts';

/**
 * Gives a full address on the page's own origin: 'chest/empty' becomes /pictures/chest/empty.svg
 * there.
 */
const drawing = (name: string) => `${location.origin}/pictures/${name}.svg`;

/**
 * The key selects the drawings and the name is only text: 'teapuff' leads to
 * pet/teapuff-pictureOnMap.svg and pet/teapuff-pictureInIdle.svg, so both files must exist under
 * that key.
 */
const describeSpecies = (key: string, name: string) => ({
  name,
  assets: {
    pictureOnMap: drawing(`pet/${key}-pictureOnMap`),
    pictureInIdle: drawing(`pet/${key}-pictureInIdle`),
  },
});
const teapuff = describeSpecies('teapuff', '茶团团');
const deer = describeSpecies('mossdeer', '苔角鹿');

/**
 * Each call makes a new item whose species is still open. The candidates keep the order of the
 * arguments: hide(deer, teapuff) has two possibilities, hide(deer) one. The cast is not checked at
 * run time.
 */
const hide = (...candidates: (typeof deer)[]) =>
  newPetRefreshPointMapItem(
    create(PetRefreshPointSchema, {
      locationGcj02: {},
      choice: {
        case: 'unrevealed',
        value: { petPossibilities: candidates.map((petSpecies) => ({ petSpecies })) },
      },
    }),
  ) as PetMapItem;
/**
 * The revealed case carries one species directly, where the unrevealed one carries a list of
 * possibilities.
 */
const found = newPetRefreshPointMapItem(
  create(PetRefreshPointSchema, {
    locationGcj02: {},
    choice: { case: 'revealed', value: { petSpecies: deer } },
  }),
) as PetMapItem;

const chest: ChestMapItem = {
  kind: 'chest',
  id: 'chest',
  position: new GeoPoint(0, 0),
  picture: drawing('chest/available'),
  possibility: '橘子、草莓',
};
/**
 * A copy of the chest with the same id and position, but another picture and a time. Months count
 * from zero in Date, so 4 means May, and 14:30 is local time.
 */
const emptyChest = {
  ...chest,
  picture: drawing('chest/empty'),
  emptyUntil: new Date(2026, 4, 1, 14, 30),
};
const campaign: PostMapItem = {
  kind: 'post',
  id: '',
  position: chest.position,
  campaignTitle: '九溪烟树赏秋徒步',
  campaignId: '',
  tagIconUrl: `${location.origin}/pictures/tag/hiking.webp`,
};

const greet = () => showTextToast('你好呀');

const row = { display: 'flex', gap: 16 };

/**
 * Among the cards, the third and the fourth differ only in `loot`, which is added to a copy so
 * that emptyChest itself stays without it.
 */
export const examples = {
  'MapItemMarkerView: one of two pets, one pet, near, found, a group': (
    <div style={row}>
      <MapItemMarkerView item={hide(deer, teapuff)} groupSize={1} onTap={greet} />
      <MapItemMarkerView item={hide(deer)} groupSize={1} onTap={greet} />
      <MapItemMarkerView item={hide(deer)} groupSize={1} isNear onTap={greet} />
      <MapItemMarkerView item={found} groupSize={1} onTap={greet} />
      <MapItemMarkerView item={hide(deer, teapuff)} groupSize={12} onTap={greet} />
    </div>
  ),
  'MapItemMarkerView: chests, far, near and empty': (
    <div style={row}>
      <MapItemMarkerView item={chest} groupSize={1} onTap={greet} />
      <MapItemMarkerView item={chest} groupSize={1} isNear onTap={greet} />
      <MapItemMarkerView item={emptyChest} groupSize={1} onTap={greet} />
    </div>
  ),
  'MapItemMarkerView: campaigns, and where a route lies': (
    <div style={row}>
      <MapItemMarkerView item={campaign} groupSize={1} onTap={greet} />
      <MapItemMarkerView item={campaign} groupSize={3} onTap={greet} />
      <MapItemMarkerView item={campaign} groupSize={1} isBare onTap={greet} />
      <MapItemMarkerView item={campaign} groupSize={3} isBare onTap={greet} />
    </div>
  ),
  'FindCard: a pet, a chest, what was in it, an empty one': [
    hide(deer),
    chest,
    { ...emptyChest, loot: '橘子×2、草莓×1' },
    emptyChest,
  ].map((find, place) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes
    <FindCard key={place} find={find} onTap={greet} />
  )),
};
