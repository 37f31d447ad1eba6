/*
 * Shows a row that leads to the user's own join applications, with a badge for unread answers. A
 * small model loads the number, and the row can be used before it arrives or if it never does.
 */
import { UserRoundCheck } from 'lucide-react';
import { peltraClient } from '#/data/clients';
import { openRoute } from '#/navigation/openRoute';
import { usePageReturn } from '#/navigation/pageHooks';
import { FormRow } from '#/widgets/row/FormRow';
import { FormSection } from '#/widgets/row/FormSection';
import { CountBadge } from '#/widgets/text/CountBadge';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { myJoinApplicationsRoute } from '../routes';
import styles from './joinedClubs.module.css';

/** The number of unread answers to the user's applications. */
class UnreadAnswersModel extends PagedListViewModel<number> {
  /**
   * The whole view state is this one number, so `viewState.data` can go straight to the badge.
   */
  protected async load(): Promise<number> {
    const { num } = await peltraClient().callGetUnreadClubMemberMessageNum();
    return num;
  }

  /** The entry works without a count, so ignore errors. */
  protected override handleLoadError(): void {}
}

export function ApplicationsEntry() {
  const { viewState, refresh } = usePageViewModel(() => new UnreadAnswersModel());
  // Asks for the number again when the user comes back, since answers may have been read on the
  // page that the row opens.
  usePageReturn(refresh);
  return (
    <FormSection className={styles.entry}>
      <FormRow
        title={
          <>
            <UserRoundCheck size={24} aria-hidden />
            俱乐部成员加入申请
          </>
        }
        value={<CountBadge count={viewState.data ?? 0} overflow="dots" />}
        onClick={() => openRoute(myJoinApplicationsRoute)}
      />
    </FormSection>
  );
}
