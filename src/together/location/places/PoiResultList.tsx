/*
 * Draws the view state of a place search as rows of buttons, or as a skeleton, an empty view or an
 * error view. Rows report their index and not their place, so `onSelect` must read it against the
 * same list that `answer` holds.
 */
import { Check } from 'lucide-react';
import { isViewStateEmpty, type ViewState } from '#/data/viewState';
import type { PickedPlace } from '#/platform/map/searchPoiAround';
import { ErrorStateView } from '#/widgets/stateViews/ErrorStateView';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { StateView } from '#/widgets/stateViews/StateView';
import { PlaceWords } from './PlaceWords';
import styles from './poiPicker.module.css';

interface PoiResultListProps {
  name: string;
  answer: ViewState<readonly PickedPlace[]>;
  /**
   * Left out for keyword results. No index equals undefined, so no row is marked then.
   */
  selectedIndex?: number;
  onSelect: (index: number) => void;
  onRetry: () => void;
  onScroll?: () => void;
}

export function PoiResultList({ onScroll, ...rest }: PoiResultListProps) {
  // Nothing has been searched yet, or the keyword was cleared, so there is neither a result nor a
  // wait to show.
  if (rest.answer.state === 'init') return null;
  return (
    <div className={styles.list} onScroll={onScroll}>
      <Places {...rest} />
    </div>
  );
}

function Places({ name, answer, selectedIndex, onSelect, onRetry }: PoiResultListProps) {
  const { state, data: places } = answer;
  // The order of these checks matters. A failure hides any earlier places, and an empty answer
  // must be caught before the skeleton, which would otherwise stay on screen. During a reload,
  // earlier places remain visible and are marked as busy.
  if (state === 'failed') return <ErrorStateView failure={answer} onRetry={onRetry} />;
  if (isViewStateEmpty(answer)) return <StateView title="暂无搜索结果" />;
  if (!places?.length) return <PlacesSkeleton />;
  return (
    <ul className={styles.places} aria-label={name} aria-busy={state === 'loading'}>
      {places.map((place, index) => (
        <PoiResultRow
          key={place.uid}
          place={place}
          isSelected={index === selectedIndex}
          onSelect={() => onSelect(index)}
        />
      ))}
    </ul>
  );
}

interface PoiResultRowProps {
  place: PickedPlace;
  isSelected: boolean;
  onSelect: () => void;
}

function PoiResultRow({ place, isSelected, onSelect }: PoiResultRowProps) {
  return (
    <li>
      <button type="button" className={styles.place} aria-pressed={isSelected} onClick={onSelect}>
        <PlaceWords name={place.name} address={place.address} />
        {isSelected && <Check className={styles.mark} size={20} aria-hidden />}
      </button>
    </li>
  );
}

/**
 * Uses the class and `PlaceWords` of a real row, so changes to their layout reach the skeleton
 * too.
 */
function PlacesSkeleton() {
  return (
    <Skeleton count={4}>
      <div className={styles.place}>
        <PlaceWords name={<SkeletonText width={140} />} address={<SkeletonText width={220} />} />
      </div>
    </Skeleton>
  );
}
