/*
 * Lays out the purchase page around one ProfessionalPurchaseSelection, which the agreement row,
 * the plan carousel and the buy button share. Its loaded data decides between two looks: a club
 * with an expiry date sees its name and a renewal, others see the offer. Where the page was opened
 * from decides on the tabs and the leave button. A finished purchase closes the page with
 * 'professional', so that the opener can tell it from a plain return.
 */
import { ChevronDown, ChevronRight, Crown, Zap } from 'lucide-react';
import type { ReactNode } from 'react';
import { navigation } from '#/navigation/navigator';
import { openRoute } from '#/navigation/openRoute';
import { PageTitle } from '#/navigation/PageTitle';
import type { PageProps } from '#/navigation/routeDef';
import { createPostRoute } from '#/post/routes';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { Page } from '#/widgets/controls/Page';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { Avatar } from '#/widgets/people/Avatar';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { type CreatePostPaywallArgs, professionalPrivilegeRoute } from '../routes';
import headerUrl from './assets/professional_header.svg';
import { BuyButton } from './BuyButton';
import { PlanCarousel } from './PlanCarousel';
import { ProfessionalAgreementRow } from './ProfessionalAgreementRow';
import { ProfessionalPrivilegeGrid } from './ProfessionalPrivilegeGrid';
import { ProfessionalPurchaseSelection } from './ProfessionalPurchaseSelection';
import styles from './paywall.module.css';
import { describeExpiry } from './planTexts';
import { tellPurchase } from './tellPurchase';

/** Sells or renews the professional edition. Opened from a club's page or from the campaign editor. */
export default function ProfessionalPaywallPage({ args }: PageProps<CreatePostPaywallArgs>) {
  // An empty club id in the arguments falls back to the current club.
  const selection = usePageViewModel(
    () =>
      new ProfessionalPurchaseSelection(args.clubID || getService(UserStateService).currentClubId),
  );
  const close = useAnswer<'professional'>();
  const { club, endsAt } = selection.viewState.data ?? {};
  // A club that already has an expiry date gets the renewal look even when the editor opened the
  // page. Until the data has loaded, endsAt is undefined and the source alone decides.
  const isFromEditor = !endsAt && args.source !== 'club_page';

  // A purchase that doesn't succeed leaves the page open with its selection, so the user can try
  // again.
  async function buy() {
    if (!(await selection.startProfessionalPurchase())) return;
    tellPurchase(selection);
    close('professional');
  }

  return (
    <Page
      className={styles.page}
      bar={null}
      footer={
        <>
          <ProfessionalAgreementRow selection={selection} />
          <BuyButton disabled={!selection.selectedPlan} onClick={buy}>
            {`${endsAt ? '续费' : '立即开通'}专业版`}
          </BuyButton>
        </>
      }
    >
      <header className={styles.header} data-tall={isFromEditor || undefined}>
        <img className={styles.scene} src={headerUrl} alt="" />
        <PageAppBar leading={isFromEditor ? <LeaveButton /> : undefined} />
        {isFromEditor && <TemplateTabs onQuick={() => close()} />}
        {endsAt ? (
          <div className={styles.club}>
            <Avatar url={club?.avatarUrl} size={64} />
            <div>
              <PageTitle>{club?.name}</PageTitle>
              <p>{describeExpiry(endsAt)}</p>
            </div>
          </div>
        ) : (
          <PageTitle className={styles.title}>俱乐部专业版</PageTitle>
        )}
        <ComparisonButton>{isFromEditor ? '功能' : '权益'}对比</ComparisonButton>
      </header>
      <ProfessionalPrivilegeGrid />
      <hr className={styles.divider} />
      <PlanCarousel selection={selection} />
    </Page>
  );
}

function ComparisonButton({ children }: { children: ReactNode }) {
  return (
    <button
      type="button"
      className={styles.comparison}
      onClick={() => openRoute(professionalPrivilegeRoute)}
    >
      {children}
      <ChevronRight size={12} aria-hidden />
    </button>
  );
}

/** Also closes the campaign editor if it is beneath. */
function LeaveButton() {
  // The right button is the one that continues, so only that answer keeps the page open. Any other
  // answer leaves.
  async function leave() {
    const options = { cancelText: '离开', confirmText: '继续' };
    if ((await showConfirmDialog('没发完就走了?', options)) === 'right') return;
    // The last page is this one, so index -2 is the page beneath. With home, editor and paywall
    // open, two pages are popped and home remains; with home and paywall, only one. If nothing
    // lies beneath, the comparison is false and one is popped.
    const isOverEditor = navigation.getPages().at(-2)?.route === createPostRoute;
    await navigation.popPagesWithResult(undefined, isOverEditor ? 2 : 1);
  }
  return <IconLabelButton icon={<ChevronDown size={28} />} name="离开" onClick={leave} />;
}

/** The same tabs as in the campaign editor. A tap on the first one returns to the quick template. */
function TemplateTabs({ onQuick }: { onQuick: () => void }) {
  // The second tab is plain text rather than a button, because it stands for the page already
  // open.
  return (
    <div className={styles.tabs}>
      <button type="button" onClick={onQuick}>
        <Zap size={20} aria-hidden />
        快捷
      </button>
      <span aria-current="true">
        <Crown size={20} aria-hidden />
        专业
      </span>
    </div>
  );
}
