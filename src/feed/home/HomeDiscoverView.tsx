/*
 * Loads the current city and shows its campaigns below the banners. The city arrives as a view
 * state, which `ViewStateView` turns into a skeleton, a way to retry or the `CityFeeds`. The
 * chosen dates are kept here, above the feeds, so they outlast a change of city.
 */
import { type RefObject, useEffect, useState } from 'react';
import { useAppLifecycle } from '#/navigation/appLifecycle';
import { usePresentTime } from '#/navigation/pageHooks';
import { CityAndTagsModel } from '#/services/cityAndTags';
import { getService } from '#/services/locator';
import type { Notifier } from '#/services/notifier';
import { useValue } from '#/widgets/viewModel/hooks';
import { ViewStateView } from '#/widgets/viewModel/ViewModelHost';
import { CityFeeds } from './CityFeeds';
import styles from './discover.module.css';
import { CityFeedsSkeleton } from './FeedSkeleton';
import type { DateRange } from './filters/campaignDates';
import { HomeBanners } from './HomeBanners';
import { takePreparedCity } from './preparedFeed';

interface HomeDiscoverViewProps {
  scroller: RefObject<HTMLElement | null>;
  refreshes: Notifier;
}

/** The campaigns of the chosen city. */
export function HomeDiscoverView({ scroller, refreshes }: HomeDiscoverViewProps) {
  const [cities] = useState(() => getService(CityAndTagsModel));
  const { currentCity, locatedCity } = cities;
  const city = useValue(currentCity);
  const located = useValue(locatedCity);
  // May hold a range that is over. Pass on `dateRange` below instead, which becomes undefined once
  // `end` lies before the present time.
  const [chosenDates, setChosenDates] = useState<DateRange>();
  const now = usePresentTime();
  // Phones keep the app open for days: a range that is over would hide all campaigns.
  const dateRange = chosenDates?.end && chosenDates.end < now ? undefined : chosenDates;

  // Loads only if no city was prepared beforehand, so that a prepared one is not loaded twice.
  useEffect(() => {
    if (!takePreparedCity()) void cities.loadCurrentCity();
  }, [cities]);
  useEffect(() => {
    // Pull-to-refresh also retries a failed load of the city. The lists refresh themselves.
    return refreshes.add(() => {
      // Checks the state when the refresh happens, not when the effect runs. A city that has
      // loaded is left alone.
      if (currentCity.getValue().state === 'failed') void cities.loadCurrentCity();
    });
  }, [refreshes, cities, currentCity]);
  // The user may have changed the permission in the system settings while the app was in the
  // background.
  useAppLifecycle({ onAppResumed: () => void cities.recheckLocationPermission() });

  return (
    <>
      <HomeBanners />
      <div className={styles.city}>
        <ViewStateView
          viewState={city}
          onRetry={() => cities.loadCurrentCity()}
          loading={<CityFeedsSkeleton />}
        >
          {(shown) => {
            const isHomeCity = located?.division?.code === shown.division?.code;
            // The key remounts the feeds when the city changes or turns out to be the user's own.
            // `CampaignFeedViewModel` takes both facts only in its constructor, so a list that was
            // kept would go on asking for the old city. The remount also resets the types chosen
            // per tab.
            return (
              <CityFeeds
                key={`${shown.division?.code} ${isHomeCity}`}
                cities={cities}
                city={shown}
                isHomeCity={isHomeCity}
                dateRange={dateRange}
                onDateRange={setChosenDates}
                scroller={scroller}
                refreshes={refreshes}
              />
            );
          }}
        </ViewStateView>
      </div>
    </>
  );
}
