/*
 * A page of tabs over paged lists of trips: plain rows, a single choice, a grid of photos, an
 * empty list and one with failures. Each scene pairs a function that creates its view model with
 * one that draws the list from it. The selected index picks the scene, and SceneView creates the
 * model and gives it to both the refreshing and the list.
 */
import { Check } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { Page } from '#/widgets/controls/Page';
import { TextTabBar } from '#/widgets/controls/TextTabBar';
import { AppImage } from '#/widgets/image/AppImage';
import type { RowProps } from '#/widgets/list/ItemList';
import { NoMoreBanner } from '#/widgets/list/NoMoreBanner';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { RefreshableListView } from '#/widgets/list/RefreshableListView';
import { usePageViewModel, useViewModelValue } from '#/widgets/viewModel/hooks';
import { pictures } from './samples';
import { type Trip, TripRow, TripsViewModel } from './trips';
import styles from './trips.module.css';

/**
 * The model is given as a function, so none is built until its scene is shown. The name is the
 * tab's text and also the React key, so it must be unique.
 */
interface Scene {
  name: string;
  createModel: () => TripsViewModel;
  list: (model: TripsViewModel) => ReactNode;
}

export const widgets = ['PagedItemList', 'RefreshableListView', 'ItemList', 'NoMoreBanner'];

/**
 * Defined once outside the components, so the lists get the same function on every render.
 */
const getId = (trip: Trip) => trip.id;

/**
 * Shared by the scenes that differ only in their model, so the empty and the failing list get the
 * same end banner as the long one.
 */
const drawTrips = (model: TripsViewModel) => (
  <PagedItemList
    className={styles.list}
    model={model}
    row={TripRow}
    getKey={getId}
    gap={12}
    end={<NoMoreBanner />}
  />
);

/**
 * The tuple type promises at least one scene, which makes `scenes[0]` a certain fallback for the
 * type checker. ChoiceRow and Tile can be used here because function declarations are hoisted.
 */
const scenes: [Scene, ...Scene[]] = [
  {
    name: '活动',
    createModel: () => new TripsViewModel({ count: 40, failures: [3] }),
    list: drawTrips,
  },
  {
    name: '单选',
    createModel: () => new TripsViewModel({ count: 30 }),
    list: (model) => (
      <PagedItemList className={styles.list} model={model} row={ChoiceRow} getKey={getId} gap={8} />
    ),
  },
  {
    name: '照片',
    createModel: () => new TripsViewModel({ count: 50 }),
    list: (model) => (
      <PagedItemList
        className={styles.list}
        model={model}
        row={Tile}
        getKey={getId}
        columns={3}
        gap={4}
      />
    ),
  },
  { name: '没有', createModel: () => new TripsViewModel({ count: 0 }), list: drawTrips },
  {
    name: '失败',
    createModel: () => new TripsViewModel({ count: 3, failures: [1] }),
    list: drawTrips,
  },
];

/**
 * The selector narrows the model to a yes or no for this row. When the choice moves from one trip
 * to another, the answer changes for those two rows only.
 */
function ChoiceRow({ item, model }: RowProps<Trip, TripsViewModel>) {
  const isSelected = useViewModelValue(model, ({ selectedId }) => selectedId === item.id);
  return (
    <button
      type="button"
      className={styles.choice}
      aria-pressed={isSelected}
      onClick={() => model.select(item.id)}
    >
      <AppImage src={item.pictureUrl} width={40} height={40} radius={8} />
      <span>{item.title}</span>
      {isSelected && <Check className={styles.check} size={20} />}
    </button>
  );
}

/**
 * Needs no model, as a photo cannot be selected. The title is passed as the alternative text.
 */
function Tile({ item }: RowProps<Trip>) {
  return <AppImage className={styles.tile} src={item.pictureUrl} alt={item.title} />;
}

/** A header, a sticky bar and lists in every state. */
export default function ListsPage() {
  // The index lives above SceneView, because a change of scene also changes the key there: React
  // then drops the old SceneView with its hook state and mounts a new one. Without the key, the
  // next scene would meet the hooks of the last one. The cover and the tabs are its children and
  // are mounted anew too.
  const [index, setIndex] = useState(0);
  const scene = scenes[index] ?? scenes[0];
  return (
    <Page title="lists">
      <SceneView key={scene.name} scene={scene}>
        <AppImage className={styles.cover} src={pictures.wide} />
        <TextTabBar
          className={styles.tabs}
          items={scenes}
          selectedIndex={index}
          onSelect={setIndex}
        />
      </SceneView>
    </Page>
  );
}

/**
 * `refresh` is handed over without its object, so it must work when it is not called on the model.
 */
function SceneView({ scene, children }: { scene: Scene; children: ReactNode }) {
  const model = usePageViewModel(scene.createModel);
  return (
    <RefreshableListView onRefresh={model.refresh}>
      {children}
      {scene.list(model)}
    </RefreshableListView>
  );
}
