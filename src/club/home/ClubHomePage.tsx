/*
 * Loads the club named in the route and chooses what to show: a skeleton, an error, the brand
 * layout or the ordinary one. The ClubInfoModel is created here and handed to the chosen view, so
 * a refresh from inside the view updates this page too. Club changes and returns to the page
 * refresh the same model.
 */
import { usePageLocation, useRefreshOnReturn } from '#/navigation/pageHooks';
import { buildRouteLocation, type PageProps } from '#/navigation/routeDef';
import { ClubType } from '#/proto/gen/peltra/club_pb';
import { Page } from '#/widgets/controls/Page';
import { ErrorStateView } from '#/widgets/stateViews/ErrorStateView';
import { usePageViewModel, useRefreshAfterChange } from '#/widgets/viewModel/hooks';
import { type ClubHomeArgs, clubHomeRoute } from '../routes';
import { BrandView } from './brand/BrandView';
import { ClubInfoModel } from './ClubInfoModel';
import { ClubSkeleton } from './ClubSkeleton';
import { ClubView } from './ClubView';

/**
 * A type that isn't listed here gets the ordinary ClubView.
 */
const brandTypes = [ClubType.BRAND, ClubType.BRAND_MALL, ClubType.BRAND_ATTRACTION];

/** The home page of a club. A brand has its own layout and colours. */
export default function ClubHomePage({ args }: PageProps<ClubHomeArgs>) {
  const info = usePageViewModel(() => new ClubInfoModel(args.clubID));
  useRefreshAfterChange('club', info.refresh);
  useRefreshOnReturn(info.refreshQuietly);
  // Without the scene, a restart of the app doesn't show its dialog again.
  usePageLocation(buildRouteLocation(clubHomeRoute, { clubID: args.clubID, scene: '' }));
  const { viewState } = info;
  const { data: club } = viewState;

  // Data is tested before failure, so a club that is already known stays visible when a refresh
  // fails. The error page appears when loading failed and there is nothing to show.
  if (!club) {
    const hasFailed = viewState.state === 'failed';
    // The bar is null while loading because ClubSkeleton draws its own PageAppBar.
    return (
      <Page bar={hasFailed ? undefined : null}>
        {hasFailed ? (
          <ErrorStateView failure={viewState} onRetry={() => info.reloadViewState()} />
        ) : (
          <ClubSkeleton />
        )}
      </Page>
    );
  }
  if (brandTypes.includes(club.type)) return <BrandView club={club} info={info} />;
  // Scene and post id come from the arguments of this visit. BrandView isn't given them.
  return <ClubView club={club} info={info} scene={args.scene} postId={args.postID} />;
}
