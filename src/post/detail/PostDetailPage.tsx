import type { PageProps } from '#/navigation/routeDef';
import { Page } from '#/widgets/controls/Page';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewStateView } from '#/widgets/viewModel/ViewModelHost';
import type { PostDetailPreview, PostDetailRouteArgs } from '../routes';
import { PostDetailViewModel } from './PostDetailViewModel';

export default function PostDetailPage({
  args,
}: PageProps<PostDetailRouteArgs & { preview?: PostDetailPreview }>) {
  const model = usePageViewModel(() => new PostDetailViewModel(args));
  return (
    <Page>
      <ViewStateView viewState={model.detail} onRetry={model.load}>
        {({ campaign }) => campaign.title}
      </ViewStateView>
    </Page>
  );
}
