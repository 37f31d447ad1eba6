/*
 * Lists the organisers of a brand, either inside a page or in a bottom sheet.
 * showClubPartnersSheet just wraps the list in a titled sheet; the list creates its own view model
 * from the club id, so whoever shows it needs to load nothing beforehand.
 */
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { showTitledBottomSheet } from '#/widgets/sheet/bottomSheet';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { Skeleton } from '#/widgets/stateViews/Skeleton';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ClubPartnersViewModel, type Partner } from './ClubPartnersViewModel';
import { OrganiserCard, OrganiserSkeleton } from './OrganiserCard';
import styles from './partners.module.css';

export const showClubPartnersSheet = (clubId: string) =>
  showTitledBottomSheet(
    '品牌主理人',
    467,
    <div className={styles.sheet}>
      <ClubPartnersList clubId={clubId} />
    </div>,
  );

export function ClubPartnersList({ clubId }: { clubId: string }) {
  const model = usePageViewModel(() => new ClubPartnersViewModel(clubId));
  return (
    <PagedItemList
      className={styles.list}
      model={model}
      row={OrganiserCard}
      getKey={getPartnerId}
      gap={12}
      loading={
        <Skeleton className={styles.list} count={4} gap={12}>
          <OrganiserSkeleton />
        </Skeleton>
      }
      empty={<EmptyStateView title="还没有品牌主理人" />}
    />
  );
}

/**
 * An organiser is identified by their user id; an entry without a user gets an empty key.
 */
const getPartnerId = ({ user }: Partner) => user?.id ?? '';
