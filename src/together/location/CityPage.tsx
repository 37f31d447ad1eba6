/*
 * Lets the user pick a city: the located one, one from the grids on top, or one from the list by
 * letter. A tap passes the city to the function from `useClosePage`, which is how the choice
 * leaves the page. The arranged cities come through `ViewModelHost`, while the position is read
 * straight from fields of the view model, as it arrives separately from the list.
 */
import { MapPin } from 'lucide-react';
import { useRef } from 'react';
import { useClosePage } from '#/navigation/pageHooks';
import type { City } from '#/services/cityAndTags';
import { Page } from '#/widgets/controls/Page';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import { CityPageViewModel } from './CityPageViewModel';
import type { ArrangedCities } from './cities';
import styles from './cityPage.module.css';
import { LetterIndex } from './LetterIndex';

export default function CityPage() {
  const model = usePageViewModel(() => new CityPageViewModel());
  return (
    <Page title="城市选择" className={styles.page}>
      <ViewModelHost model={model} loading={<CitiesSkeleton />}>
        {(cities) => <Cities cities={cities} model={model} />}
      </ViewModelHost>
    </Page>
  );
}

/**
 * A city can appear in a grid and again under its letter. That is fine for the keys, which must be
 * unique among siblings only.
 */
function Cities({ cities, model }: { cities: ArrangedCities; model: CityPageViewModel }) {
  // Shared with `LetterIndex`, which listens to this element and looks for `data-letter` inside
  // it. The index stays outside the scroller, because its own buttons carry `data-letter` too and
  // would be taken for sections.
  const scroller = useRef<HTMLDivElement>(null);
  const chooseCity = useClosePage<City>();
  return (
    <div className={styles.frame} data-scrolls>
      <div ref={scroller} className={styles.scroller}>
        <CurrentPosition model={model} />
        <CityGrid title="热门城市" cities={cities.hotCities} />
        <CityGrid title="海外城市" cities={cities.foreignCities} />
        {cities.letters.map(({ letter, cities }) => (
          <section key={letter} data-letter={letter} aria-label={letter}>
            <h2 className={styles.letter}>{letter}</h2>
            {cities.map((city) => (
              <button
                key={city.id}
                type="button"
                className={styles.row}
                onClick={() => chooseCity(city)}
              >
                {city.name}
              </button>
            ))}
          </section>
        ))}
      </div>
      <LetterIndex letters={cities.letters.map(({ letter }) => letter)} scroller={scroller} />
    </div>
  );
}

/**
 * Has three states: a known city is a button, a running search shows a status text, and a search
 * without a result adds the button to try again.
 */
function CurrentPosition({ model }: { model: CityPageViewModel }) {
  // These are plain fields, so this shows a change only when `notify` of the model leads to a new
  // render. `relocate` can be detached from the model because it is an arrow function.
  const { locationCity: city, isLocating, relocate } = model;
  const chooseCity = useClosePage<City>();
  return (
    <section aria-label="当前定位">
      <h2 className={styles.title}>当前定位</h2>
      <div className={styles.position}>
        <MapPin size={20} aria-hidden />
        {city ? (
          <button type="button" className={styles.positionCity} onClick={() => chooseCity(city)}>
            {city.name}
          </button>
        ) : (
          <span className={styles.positionCity} role="status">
            {isLocating ? '定位中…' : '未知地区'}
          </span>
        )}
        {!city && !isLocating && (
          <button type="button" className={styles.relocate} onClick={relocate}>
            重新定位
          </button>
        )}
      </div>
    </section>
  );
}

function CityGrid({ title, cities }: { title: string; cities: City[] }) {
  const chooseCity = useClosePage<City>();
  // Drops the heading along with the empty grid. The return has to follow the hook, since hooks
  // must run in the same order on each render.
  if (cities.length === 0) return null;
  return (
    <section aria-label={title}>
      <h2 className={styles.title}>{title}</h2>
      <div className={styles.grid}>
        {cities.map((city) => (
          <button
            key={city.id}
            type="button"
            className={styles.cell}
            onClick={() => chooseCity(city)}
          >
            {city.name}
          </button>
        ))}
      </div>
    </section>
  );
}

/**
 * Uses the title, position and grid classes of the loaded page, so that the content appears where
 * its placeholders were. Change both together.
 */
function CitiesSkeleton() {
  return (
    <Skeleton>
      <div className={styles.title}>
        <SkeletonText width={56} />
      </div>
      <div className={styles.position}>
        <SkeletonText width={120} />
      </div>
      <div className={styles.title}>
        <SkeletonText width={56} />
      </div>
      <div className={styles.grid}>
        {['a', 'b', 'c', 'd', 'e', 'f', 'g', 'h', 'i'].map((cell) => (
          <div key={cell} className={styles.cell} />
        ))}
      </div>
    </Skeleton>
  );
}
