/*
 * Draws the tab bar and the filter buttons above the campaign lists. It keeps no choice of its
 * own: the values come in as props, and taps go back through the callbacks, which `FilterChip`
 * runs by way of `useBusyAction`.
 */
import type { PostTagConfig_Item } from '#/proto/gen/peltra/config_pb';
import { TextTabBar } from '#/widgets/controls/TextTabBar';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import triangleUrl from './assets/triangle.svg';
import styles from './discover.module.css';
import { type DateRange, describeDateRange } from './filters/campaignDates';

interface DiscoverFilterBarProps {
  tags: readonly PostTagConfig_Item[];
  tabIndex: number;
  onSelectTab: (index: number) => void;
  cityName: string;
  /**
   * The result is `unknown` so that a handler may return a promise or nothing.
   */
  onPickCity: () => unknown;
  /** The chosen type. `null` in a tab that has only one type. */
  type: PostTagConfig_Item | undefined | null;
  onPickType: () => unknown;
  dateRange: DateRange | undefined;
  onPickDates: () => unknown;
}

export function DiscoverFilterBar({
  tags,
  tabIndex,
  onSelectTab,
  cityName,
  onPickCity,
  type,
  onPickType,
  dateRange,
  onPickDates,
}: DiscoverFilterBarProps) {
  return (
    <div className={styles.filterBar}>
      <TextTabBar
        className={styles.tags}
        items={tags.map(describeTab)}
        selectedIndex={tabIndex}
        onSelect={onSelectTab}
      />
      <div className={styles.filters}>
        <FilterChip name="城市" text={cityName} onClick={onPickCity} />
        {type !== null && (
          <FilterChip name="类型" text={type?.name ?? '类型'} onClick={onPickType} />
        )}
        <FilterChip name="时间" text={describeDateRange(dateRange)} onClick={onPickDates} />
      </div>
    </div>
  );
}

/**
 * The image stands in for the name only if the name is hidden and there is an image. A hidden name
 * without an image takes the second way, like a visible one. There, the tag -1 gets no icon.
 */
function describeTab({ id, name, nameVisible, iconImageUrl }: PostTagConfig_Item) {
  if (!nameVisible && iconImageUrl) return { name, imageUrl: iconImageUrl };
  return { name, iconUrl: id === -1 ? undefined : iconImageUrl };
}

interface FilterChipProps {
  name: string;
  text: string;
  onClick: () => unknown;
}

function FilterChip({ name, text, onClick }: FilterChipProps) {
  const [run] = useBusyAction(onClick);
  // Avoids saying the name twice: without a chosen type the label is "类型", not "类型 类型". With a
  // value it has both parts, such as "城市 上海".
  const label = text === name ? name : `${name} ${text}`;
  return (
    <button type="button" className={styles.chip} aria-label={label} onClick={run}>
      <span>
        {text}
        <img src={triangleUrl} width={5} height={7} alt="" />
      </span>
    </button>
  );
}
