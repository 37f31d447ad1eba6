/*
 * Shows the filter bar of one city and, below it, a campaign list for each tab that has been
 * opened. The chosen type is kept here per tab, while the date range comes from the parent and
 * holds for all tabs. A filter button first brings the filters to a known place, then opens a
 * selector there, and a changed answer flows through `setTypes` or `onDateRange` into the `filter`
 * of the lists. Taps on the tab bar and swipes on the lists both end in `selectTab`.
 */
import { type RefObject, useEffect, useRef, useState } from 'react';
import type { PostTagConfig_Item } from '#/proto/gen/peltra/config_pb';
import { type City, type CityAndTagsModel, unlocatedCityName } from '#/services/cityAndTags';
import type { Notifier } from '#/services/notifier';
import { scrollSmoothly } from '#/widgets/list/scrollSmoothly';
import { useValue } from '#/widgets/viewModel/hooks';
import { openDateRangeSelector, openTagSelector } from '../routes';
import { CampaignFeedList } from './CampaignFeedList';
import { DiscoverFilterBar } from './DiscoverFilterBar';
import styles from './discover.module.css';
import { isMixedTag } from './feedSlots';
import type { DateRange } from './filters/campaignDates';
import { NoCampaignsView, type WayOn } from './NoCampaignsView';
import { headerHeight, useFeedTabs } from './useFeedTabs';
import { watchSwipes } from './watchSwipes';

/** In points from the top of the screen, when the filters are scrolled to the top. */
const filtersBottom = 192;
const filterScrollMs = 150;

interface CityFeedsProps {
  cities: CityAndTagsModel;
  city: City;
  /** Whether the user is in this city. */
  isHomeCity: boolean;
  /** Shared by all cities and tabs. */
  dateRange: DateRange | undefined;
  onDateRange: (range: DateRange | undefined) => void;
  scroller: RefObject<HTMLElement | null>;
  refreshes: Notifier;
}

/** The campaigns of a city, in a tab for each kind of activity. */
export function CityFeeds({
  cities,
  city,
  isHomeCity,
  dateRange,
  onDateRange,
  scroller,
  refreshes,
}: CityFeedsProps) {
  const tags = useValue(cities.cityTags);
  const { tabIndex, tabTag, openedTagIds, selectTab } = useFeedTabs(tags, scroller);
  // Keyed by the id of the tab's tag, not by its index, so a choice stays with its tab if the tags
  // change. Without an entry, the list filters by the id of the tab itself.
  const [types, setTypes] = useState<Record<number, PostTagConfig_Item | undefined>>({});
  const lists = useRef<HTMLDivElement>(null);

  // The swipe watcher is attached once, so it calls through this ref. With a direct call it would
  // keep the `tabIndex` of the first render, and swipes would go on leading to the neighbours of
  // that first tab.
  const selectNeighbour = useRef((_: 1 | -1) => {});
  // Has no dependency list on purpose: it must run after each render to pick up the latest
  // `tabIndex` and `selectTab`.
  useEffect(() => {
    selectNeighbour.current = (step) => selectTab(tabIndex + step);
  });
  useEffect(() => {
    if (lists.current) return watchSwipes(lists.current, (step) => selectNeighbour.current(step));
  }, []);

  // Builds on the latest state, because it is called after awaits, when the `types` of the calling
  // render may be old.
  const setType = (tabTagId: number, type: PostTagConfig_Item | undefined) =>
    setTypes((current) => ({ ...current, [tabTagId]: type }));

  async function scrollTo(top: number) {
    if (scroller.current) await scrollSmoothly(scroller.current, top, filterScrollMs);
  }

  /**
   * Keeps the position of a list that is scrolled further. Returns false when the user has opened another page
   * meanwhile.
   */
  async function showFiltersAtTop(): Promise<boolean> {
    // The selectors open at the fixed `filtersBottom`, which is right only once the header is
    // scrolled away. From 0 this scrolls down to `headerHeight`.
    await scrollTo(Math.max(headerHeight, scroller.current?.scrollTop ?? 0));
    // `closest` also checks the scroller itself, which is inert while the other top tab is shown.
    // If the scroller is gone, the result is undefined, not null, and so counts as false too.
    return scroller.current?.closest('[inert]') === null;
  }

  async function pickCity() {
    if (await cities.pickCity()) await scrollTo(0);
  }

  async function pickDates() {
    if (!(await showFiltersAtTop())) return;
    const range = await openDateRangeSelector({ top: filtersBottom, range: dateRange });
    // No range means that the selector was closed. A range without a start means no dates: it
    // clears a filter that is set, and changes nothing when there is none.
    if (!range || (!range.start && !dateRange)) return;
    onDateRange(range.start ? range : undefined);
    await scrollTo(0);
  }

  async function pickType(tabTagId: number) {
    if (!(await showFiltersAtTop())) return;
    const shown = types[tabTagId];
    const selection = await openTagSelector({ top: filtersBottom, tag: shown });
    // Comparing ids also covers the case without a type: undefined equals undefined, so the list
    // neither reloads nor scrolls.
    if (!selection || selection.action === 'cancel' || selection.tag?.id === shown?.id) return;
    setType(tabTagId, selection.tag);
    await scrollTo(0);
  }

  /** The button of an empty list. */
  function getWayOn(tabTagId?: number): WayOn {
    // Without tabs there is no id, so even with dates set the button offers another city. In a
    // tab, filters that are set are the first thing to undo.
    if (tabTagId !== undefined && (types[tabTagId] || dateRange)) {
      const clearFilters = () => {
        setType(tabTagId, undefined);
        onDateRange(undefined);
      };
      return { text: '清除筛选', take: clearFilters };
    }
    const isUnlocated = city.name === unlocatedCityName;
    return { text: isUnlocated ? '看看我身边的' : '看看别的城市', take: pickCity };
  }

  // Opened lists stay mounted and learn from `isCurrent` which of them is on show. A `type` of
  // null hides the type button, while undefined shows it without a choice.
  return (
    <>
      <DiscoverFilterBar
        tags={tags}
        tabIndex={tabIndex}
        onSelectTab={selectTab}
        cityName={city.name}
        onPickCity={pickCity}
        type={tabTag && isMixedTag(tabTag.id) ? types[tabTag.id] : null}
        onPickType={() => tabTag && pickType(tabTag.id)}
        dateRange={dateRange}
        onPickDates={pickDates}
      />
      <div ref={lists} className={styles.lists}>
        {tags.length === 0 && <NoCampaignsView wayOn={getWayOn()} />}
        {tags
          .filter(({ id }) => openedTagIds.includes(id))
          .map(({ id }) => (
            <CampaignFeedList
              key={id}
              cityCode={city.division?.code ?? ''}
              isHomeCity={isHomeCity}
              tabTagId={id}
              filter={{ tagId: types[id]?.id ?? id, dateRange }}
              isCurrent={id === tabTag?.id}
              scroller={scroller}
              refreshes={refreshes}
              wayOn={getWayOn(id)}
            />
          ))}
      </div>
    </>
  );
}
