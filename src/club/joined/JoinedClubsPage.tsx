/*
 * Shows the clubs of the user named in the route arguments as a paged list, both for the signed-in
 * user and for others. One view model holds the state: the title reads its total, the list takes
 * its pages from it, and two hooks make it refresh after a club change or a return to this page.
 * The rows arrive as membership records and are reshaped into the search result that the shared
 * club card takes.
 */
import { create } from '@bufbuild/protobuf';
import { showCampaignsOfCity } from '#/feed/routes';
import { useRefreshOnReturn } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import type { ListClubsOfMemberResponse_Item } from '#/proto/gen/peltra/club_member_pb';
import { ClubType, SearchClubResponse_ItemSchema } from '#/proto/gen/peltra/club_pb';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { Page } from '#/widgets/controls/Page';
import type { RowProps } from '#/widgets/list/ItemList';
import { NoMoreBanner } from '#/widgets/list/NoMoreBanner';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { Skeleton } from '#/widgets/stateViews/Skeleton';
import { usePageViewModel, useRefreshAfterChange } from '#/widgets/viewModel/hooks';
import type { UserIdArgs } from '../routes';
import { ClubCard } from '../shared/ClubCard';
import { ClubCardSkeleton } from '../shared/ClubCardSkeleton';
import { ApplicationsEntry } from './ApplicationsEntry';
import { JoinedClubsViewModel } from './JoinedClubsViewModel';
import styles from './joinedClubs.module.css';
import { clubIdOf, titleWithCount } from './listedClubs';

/**
 * Used by the list and by its skeleton, so that the cards keep their spacing when real ones
 * replace the placeholders.
 */
const cardGap = 12;

export default function JoinedClubsPage({ args: { userID } }: PageProps<UserIdArgs>) {
  const model = usePageViewModel(() => new JoinedClubsViewModel({ userId: userID }));
  useRefreshAfterChange('club', model.refresh);
  useRefreshOnReturn(model.refreshOnReturn);
  // Without a current profile this compares the id with undefined and is false. The title then
  // says TA and the entry to the applications is left out.
  const isOwn = userID === getService(UserProfileStore).getCurrentUserProfile()?.id;
  return (
    <Page title={titleWithCount(`${isOwn ? '我' : 'TA'}加入的俱乐部`, model)}>
      {isOwn && <ApplicationsEntry />}
      <PagedItemList
        model={model}
        row={ClubRow}
        getKey={clubIdOf}
        gap={cardGap}
        className={styles.cards}
        loading={
          <Skeleton count={5} gap={cardGap} className={styles.cards}>
            <ClubCardSkeleton />
          </Skeleton>
        }
        empty={
          <EmptyStateView
            title="没有加入俱乐部"
            message="世界那么大，去找组织一起玩～"
            buttonText="去看看活动"
            onAction={showCampaignsOfCity}
          />
        }
        end={<NoMoreBanner />}
      />
    </Page>
  );
}

/**
 * Adapts a membership record to the card: `clubIntro` becomes `sign`, and the type is set to
 * COMMON for every row, whatever the record says.
 */
function ClubRow({ item }: RowProps<ListClubsOfMemberResponse_Item>) {
  const { clubId, clubName, clubAvatar, clubIntro, memberCount, hasOngoingCampaign } = item;
  return (
    <ClubCard
      item={create(SearchClubResponse_ItemSchema, {
        club: { id: clubId, name: clubName, avatarUrl: clubAvatar, sign: clubIntro },
        clubType: ClubType.COMMON,
        memberCount,
        hasOngoingCampaign,
      })}
    />
  );
}
