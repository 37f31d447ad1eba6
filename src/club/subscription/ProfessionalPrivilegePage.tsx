/*
 * Shows a single comparison picture whose address comes with the club's subscription status. The
 * view model loads that address, and ViewModelHost hands it to the image. An element above the
 * picture serves as the scroll mark that collapses the app bar. The button in the footer starts no
 * purchase itself: it just closes this page.
 */
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { CoverAppBar } from '#/widgets/controls/CoverAppBar';
import { Page } from '#/widgets/controls/Page';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { AppImage } from '#/widgets/image/AppImage';
import { useIsScrolledPast } from '#/widgets/list/useIsScrolledPast';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import { BuyButton } from './BuyButton';
import styles from './comparison.module.css';

/**
 * The loaded value is one address, not a list, in spite of the base class's name.
 */
class ComparisonModel extends PagedListViewModel<string> {
  protected async load(): Promise<string> {
    const status = await getService(UserStateService).getClubSubscriptionStatus();
    return status.privilegeComparisonImageUrl;
  }
}

/** Compares the basic and the professional edition. */
export default function ProfessionalPrivilegePage() {
  const model = usePageViewModel(() => new ComparisonModel());
  const close = useAnswer<never>();
  // The ref has to stay on an element inside the scrolled content, or the bar has nothing to
  // follow.
  const [heading, isCollapsed] = useIsScrolledPast(0);
  return (
    <Page
      className={styles.page}
      bar={null}
      footer={<BuyButton onClick={() => close()}>升级专业版</BuyButton>}
    >
      <CoverAppBar title="权益对比" isCollapsed={isCollapsed} />
      <div ref={heading} className={styles.heading} />
      <ViewModelHost model={model} loading={null}>
        {(pictureUrl) => (
          <AppImage
            className={styles.picture}
            src={pictureUrl}
            alt="基础版和专业版的权益对比"
            height="auto"
          />
        )}
      </ViewModelHost>
    </Page>
  );
}
