/*
 * Lists the clubs the user has applied to, each as a card that opens the club.
 * `JoinedClubsViewModel` supplies the pages of the list, `ApplicationRow` draws an item, and the
 * title is built from the same model. The list is refreshed after a change to a club and when the
 * user returns to the page.
 */
import { showCampaignsOfCity } from '#/feed/routes';
import { useRefreshOnReturn } from '#/navigation/pageHooks';
import {
  ClubMemberState,
  type ListClubsOfMemberResponse_Item,
} from '#/proto/gen/peltra/club_member_pb';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { Page } from '#/widgets/controls/Page';
import { PillButton } from '#/widgets/controls/PillButton';
import type { RowProps } from '#/widgets/list/ItemList';
import { NoMoreBanner } from '#/widgets/list/NoMoreBanner';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { usePageViewModel, useRefreshAfterChange } from '#/widgets/viewModel/hooks';
import { openClubHomePage } from '../routes';
import {
  ApplicationCard,
  ApplicationsSkeleton,
  applicationGap,
} from '../shared/applications/ApplicationCard';
import { describeForApplicant } from '../shared/applications/describeApplication';
import { JoinedClubsViewModel } from './JoinedClubsViewModel';
import styles from './joinedClubs.module.css';
import { clubIdOf, titleWithCount } from './listedClubs';

export default function JoinApplicationsPage() {
  const model = usePageViewModel(() => {
    // Read once, when the model is created. Without a stored profile the id is an empty string.
    const userId = getService(UserProfileStore).getCurrentUserProfile()?.id ?? '';
    return new JoinedClubsViewModel({ userId, applicationRecord: true });
  });
  // An application can be changed on a page opened from here, so the list follows changes reported
  // for clubs.
  useRefreshAfterChange('club', model.refresh);
  useRefreshOnReturn(model.refreshOnReturn);
  return (
    <Page title={titleWithCount('我加入的俱乐部', model)}>
      <PagedItemList
        model={model}
        row={ApplicationRow}
        getKey={clubIdOf}
        gap={applicationGap}
        className={styles.cards}
        loading={<ApplicationsSkeleton className={styles.cards} />}
        empty={
          <EmptyStateView
            title="还没有消息"
            message="和俱乐部一起玩能收获更多快乐喔～"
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
 * The card opens the club in any state, but only a member who has joined also gets a button for
 * it. The message is worded for the applicant, not for the staff who decide.
 */
function ApplicationRow({ item }: RowProps<ListClubsOfMemberResponse_Item>) {
  // Shared by the card and the button, so both lead to the same page.
  const openClub = () => openClubHomePage(item.clubId);
  return (
    <ApplicationCard
      application={item}
      name={item.clubName}
      avatarUrl={item.clubAvatar}
      onOpen={openClub}
      message={describeForApplicant(item)}
    >
      {item.state === ClubMemberState.JOINED && (
        <PillButton className={styles.visit} size="small" tone="dark" onClick={openClub}>
          去看看
        </PillButton>
      )}
    </ApplicationCard>
  );
}
