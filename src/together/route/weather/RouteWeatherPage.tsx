/*
 * Shows the weather forecast of a route in a sheet, one row per day. The page creates one model
 * for its routeId, and the model requests the days. ViewModelHost passes the loaded days to the
 * render function, or shows the empty view. describeDay turns each message into texts, so this
 * file formats nothing itself.
 */
import { CloudSun } from 'lucide-react';
import { routeClient } from '#/data/clients';
import type { PageProps } from '#/navigation/routeDef';
import type { WeatherDaily } from '#/proto/gen/route_pb';
import { Sheet } from '#/widgets/sheet/Sheet';
import { SheetCloseButton, SheetHeader } from '#/widgets/sheet/SheetHeader';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import type { RouteArgs } from '../routes';
import { describeDay } from './describeDay';
import styles from './routeWeather.module.css';

/**
 * Only the loading is specific to this list: the base class provides what ViewModelHost needs to
 * show it.
 */
class RouteWeatherModel extends PagedListViewModel<WeatherDaily[]> {
  constructor(private readonly routeId: string) {
    super();
  }

  protected async load(): Promise<WeatherDaily[]> {
    // The route is identified by its id alone, and the days keep the order in which the server
    // sends them.
    return (await routeClient().callGetWeather({ routeId: this.routeId })).days;
  }
}

export default function RouteWeatherPage({ args }: PageProps<RouteArgs>) {
  const model = usePageViewModel(() => new RouteWeatherModel(args.routeId));
  return (
    <Sheet titleId="weather">
      <SheetHeader title="天气" titleId="weather" trailing={<SheetCloseButton />} />
      <div className={styles.heads}>
        <span>日期</span>
        <span>
          <CloudSun size={20} aria-hidden />
          天气
        </span>
      </div>
      <div className={styles.days}>
        <ViewModelHost model={model} empty={<EmptyStateView title="还没有天气预报" />}>
          {(days) => (
            <ul>
              {days.map((day) => {
                // The formatted date is also the key of the row, so it has to differ between the
                // days of one forecast.
                const { weekday, date, sky, temperature } = describeDay(day);
                return (
                  <li key={date} className={styles.day}>
                    <span>
                      <strong>{weekday}</strong>
                      {date}
                    </span>
                    <span>
                      <strong>{sky}</strong>
                      {temperature}
                    </span>
                  </li>
                );
              })}
            </ul>
          )}
        </ViewModelHost>
      </div>
    </Sheet>
  );
}
