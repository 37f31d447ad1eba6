import type { GetFeatureControlResponse } from '#/proto/gen/feature_pb';
import { FeatureControlService } from '#/services/featureControl';
import { getService } from '#/services/locator';
import { Page } from '#/widgets/controls/Page';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { StateView } from '#/widgets/stateViews/StateView';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import trailUrl from './assets/trail.svg';

class TogetherTabViewModel extends PagedListViewModel<GetFeatureControlResponse> {
  protected load(): Promise<GetFeatureControlResponse> {
    return getService(FeatureControlService).fetchFeatureControl();
  }
}

export default function TogetherTabPage() {
  const model = usePageViewModel(() => new TogetherTabViewModel());
  return (
    <Page bar={<PageAppBar title="路线" hasBackButton={false} />}>
      <ViewModelHost model={model}>
        {() => (
          <StateView picture={trailUrl} title="路线还在勘察中" message="地图和运动记录很快就来" />
        )}
      </ViewModelHost>
    </Page>
  );
}
