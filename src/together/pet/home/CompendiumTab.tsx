/*
 * Shows the species of the compendium as a grid below a bar with the collected share.
 * `ViewModelHost` draws the skeleton while the model loads, and then passes the loaded items and
 * both counts to the render function. The grid hands the model on to its cells, so a tap on a cell
 * goes straight to `openSpecies`. Species that are not collected stay in the grid, but as
 * silhouettes.
 */
import { AppImage } from '#/widgets/image/AppImage';
import { ItemList, type RowProps } from '#/widgets/list/ItemList';
import { Skeleton } from '#/widgets/stateViews/Skeleton';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import { RarityLabel } from '../shared/PetBadges';
import type { PetSpeciesView } from '../shared/petViews';
import styles from './compendium.module.css';
import type { CompendiumViewModel } from './PetHomeViewModel';

/**
 * Also sets the size of the skeleton, which draws 3 × 3 = 9 cells.
 */
const columns = 3;
const gap = 10;

export function CompendiumTab({ model }: { model: CompendiumViewModel }) {
  return (
    <ViewModelHost model={model} loading={<CompendiumSkeleton />}>
      {({ items, collectedCount, totalCount }) => (
        <div className={styles.compendium}>
          <PetCollectionProgressBar collected={collectedCount} total={totalCount} />
          <ItemList
            items={items}
            model={model}
            row={CompendiumGridCell}
            getKey={({ speciesId }) => String(speciesId)}
            columns={columns}
            gap={gap}
          />
        </div>
      )}
    </ViewModelHost>
  );
}

function CompendiumSkeleton() {
  return (
    <Skeleton className={styles.compendium}>
      <div className={styles.progress} />
      <div className={styles.cellsSkeleton}>
        {Array.from({ length: columns * columns }, (_, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: all are alike
          <div key={index} className={styles.cell} />
        ))}
      </div>
    </Skeleton>
  );
}

function PetCollectionProgressBar({ collected, total }: { collected: number; total: number }) {
  // A total of 0 would give NaN and an invalid width, so it counts as 0. The upper limit keeps the
  // bar inside its frame: 30 of 120 gives 0.25, and 130 of 120 gives 1 instead of 1.08. The text
  // still shows the counts as they are.
  const share = total > 0 ? Math.min(1, collected / total) : 0;
  return (
    <div className={styles.progress}>
      <span className={styles.collected} style={{ width: `calc((100% - 2px) * ${share})` }} />
      <span className={styles.count}>
        收集进度: {collected}/{total}
      </span>
    </div>
  );
}

function CompendiumGridCell({ item, model }: RowProps<PetSpeciesView, CompendiumViewModel>) {
  const { speciesId, name, assets, isCollected } = item;
  // Pads to at least three digits: 7 becomes "007", while 1234 stays as it is.
  const number = String(speciesId).padStart(3, '0');
  // The label keeps the name of an uncollected species from screen readers, just as the silhouette
  // hides its look. `assets` may be missing, and then `AppImage` gets no source. The `--element`
  // property gives the stylesheet the colour of this species.
  return (
    <button
      type="button"
      className={styles.cell}
      data-collected={isCollected}
      style={{ '--element': item.elementColor }}
      aria-label={`No. ${number} ${isCollected ? name : '未收集'}`}
      onClick={() => model.openSpecies(item)}
    >
      <span className={styles.tag}>
        <AppImage src={item.elementIconUrl} width={20} height={20} fit="contain" />
        <span>{item.elementName}</span>
      </span>
      <AppImage
        className={styles.picture}
        src={isCollected ? assets?.portraitNormal : assets?.largeSilhouettePicture}
        shownWidth={72}
        fit="contain"
      />
      <span className={styles.number}>
        No. {number}
        <RarityLabel rarity={item.rarity} className={styles.rarity} />
      </span>
    </button>
  );
}
