/*
 * Shows the backpack as a grid of places, filled from the start with the items of the model.
 * Loading and an empty backpack look alike: the same grid without items, so the layout does not
 * jump when the answer arrives. A tap on an item opens its dialog.
 */
import type { ListBackpackItemsResponse_Item } from '#/proto/gen/pet_pb';
import { AppImage } from '#/widgets/image/AppImage';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import type { BackpackViewModel } from './PetHomeViewModel';
import styles from './petHome.module.css';
import { showPetItemDialog } from './petItemDialog';

type BackpackItem = ListBackpackItemsResponse_Item;

const minPlaces = 25;

export function SuppliesTab({ model }: { model: BackpackViewModel }) {
  return (
    <ViewModelHost model={model} loading={<Supplies items={[]} />} empty={<Supplies items={[]} />}>
      {(items) => <Supplies items={items} />}
    </ViewModelHost>
  );
}

function Supplies({ items }: { items: readonly BackpackItem[] }) {
  // Three items leave 22 of the 25 places empty, while 30 items get 30 places, so none is cut off.
  const places = Math.max(minPlaces, items.length);
  return (
    <ul className={styles.supplies}>
      {Array.from({ length: places }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a place in the backpack
        <li key={index}>{items[index] && <SupplyCell item={items[index]} />}</li>
      ))}
    </ul>
  );
}

function SupplyCell({ item: { itemType, number } }: { item: BackpackItem }) {
  // A message field in protobuf can be unset. Such an item still takes up its place, which then
  // looks empty.
  if (!itemType) return null;
  return (
    <button
      type="button"
      className={styles.supply}
      aria-label={`${itemType.name} ${number}个`}
      onClick={() => showPetItemDialog(itemType)}
    >
      <AppImage src={itemType.iconUrl} width={32} height={32} fit="contain" />
      <span>x{number}</span>
    </button>
  );
}
