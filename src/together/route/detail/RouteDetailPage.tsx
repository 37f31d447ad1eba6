import type { PageProps } from '#/navigation/routeDef';
import { AppMapView } from '#/widgets/map/AppMapView';
import { useMapViewController } from '#/widgets/map/useMap';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import type { RouteDetailArgs } from '../routes';
import { RouteLayer } from '../shared/map/RouteLayer';
import { RouteMapModel } from '../shared/map/RouteMapModel';

export default function RouteDetailPage({ args }: PageProps<RouteDetailArgs>) {
  const controller = useMapViewController();
  const map = usePageViewModel(() => {
    const model = new RouteMapModel(controller, 'detail');
    if (args.routeId) void model.choose(args.routeId);
    return model;
  });
  return (
    <AppMapView controller={controller}>
      <RouteLayer model={map} />
    </AppMapView>
  );
}
