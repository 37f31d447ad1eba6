/*
 * Builds the page on which a campaign is written, filled from a past one, edited and published.
 * One EditorViewModel, made from the page's arguments, holds the state; the bar, the cards and the
 * footer read from it and call its methods. The template kind decides which rules appear around
 * the groups, and focus in a text field of the basics swaps the publish button for the writing
 * bar. The cards are drawn inside ViewModelHost, with a skeleton for the loading time, while the
 * bar and the footer check for themselves whether the state is there.
 */
import { ChevronDown, Crown, Zap } from 'lucide-react';
import { type FocusEvent, useEffect, useRef, useState } from 'react';
import { showProfessionalPresentIfGifted } from '#/club/routes';
import { PageTitle } from '#/navigation/PageTitle';
import { useBackGuard, usePageVisibility } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import { ClubStatus } from '#/proto/gen/peltra/club_pb';
import { chooseTabByKey } from '#/widgets/controls/chooseTabByKey';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { Page } from '#/widgets/controls/Page';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { PillButton } from '#/widgets/controls/PillButton';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { showLoadingWhile } from '#/widgets/toast/toasts';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import type { CreatePostPageArgs } from '../../routes';
import { EditorViewModel } from '../EditorViewModel';
import { GroupsEditor } from '../groups/GroupsEditor';
import { chooseProfessionalTemplate } from '../groups/passGate';
import { BasicsCard } from './BasicsCard';
import { CampaignRules } from './CampaignRules';
import { EditorSkeleton } from './EditorSkeleton';
import styles from './editor.module.css';
import { showPastCampaigns } from './PastCampaignPicker';
import { QuickRules } from './QuickRules';
import { WritingBar } from './WritingBar';

/** The page to write or edit a campaign. */
export default function EditorPage({ args }: PageProps<CreatePostPageArgs>) {
  const model = usePageViewModel(() => new EditorViewModel(args));
  const [isWriting, setIsWriting] = useState(false);
  // Undefined until the state has loaded, so everything outside ViewModelHost must allow for that.
  const { data: state } = model.viewState;
  // Before the state is there, nothing has been written that could be lost, so the guard is off.
  useBackGuard(model.leave, Boolean(state));
  useProfessionalPresent(model.clubId);

  const isProfessional = state?.templateKind === 'professional';
  // The tabs are left out only for a professional campaign outside create mode; an existing quick
  // one still has them. watchWriting covers the basics alone, so fields in the group cards don't
  // bring up the writing bar.
  return (
    <Page
      className={styles.page}
      bar={<EditorBar model={model} />}
      footer={state && (isWriting ? <WritingBar /> : <PublishButton model={model} />)}
    >
      <ViewModelHost model={model} loading={<EditorSkeleton />}>
        {({ mode }) => (
          // Changes made while the request runs would be lost.
          <div className={styles.cards} inert={model.isPublishing}>
            {(mode === 'create' || !isProfessional) && <TemplateTabs model={model} />}
            <div {...watchWriting(setIsWriting)}>
              <BasicsCard model={model} />
            </div>
            {isProfessional && <CampaignRules model={model} />}
            <GroupsEditor model={model} />
            {!isProfessional && <QuickRules />}
          </div>
        )}
      </ViewModelHost>
    </Page>
  );
}

/** Waits until the editor is visible: after a reload, the present may already be open above it. */
function useProfessionalPresent(clubId: string): void {
  const isVisible = usePageVisibility();
  // A ref, because setting the mark needs no new render. It keeps the question to one per mount,
  // however often the page is hidden and shown again.
  const hasAsked = useRef(false);
  useEffect(() => {
    // With an empty clubId nothing is marked as asked, so the effect gets another chance once the
    // id arrives.
    if (!clubId || !isVisible || hasAsked.current) return;
    // Set before the call, so that a second run of the effect can't ask again while the first
    // request is pending.
    hasAsked.current = true;
    void showProfessionalPresentIfGifted(clubId);
  }, [clubId, isVisible]);
}

/** Tells whether a text field has the focus, to show the bar above the keyboard. */
function watchWriting(setIsWriting: (isWriting: boolean) => void) {
  return {
    // React lets focus events bubble, so one wrapper hears all the fields inside it. A focused
    // button gives false. Moving from the title to the content fires blur and then focus, so the
    // value ends as true.
    onFocus: ({ target }: FocusEvent) => setIsWriting(target.matches('input, textarea')),
    onBlur: () => setIsWriting(false),
  };
}

interface EditorPartProps {
  model: EditorViewModel;
}

function EditorBar({ model }: EditorPartProps) {
  const { data: state } = model.viewState;
  // Applying a template replaces what has been written, so it is offered for new campaigns only.
  // While the state is loading, this is false too.
  const hasTemplates = state?.mode === 'create' && state.clubStatus !== ClubStatus.PRE_SET;

  async function takeTemplate() {
    const postId = await showPastCampaigns(model.clubId);
    // The picker has already asked for confirmation, so the template is applied without another
    // question.
    if (postId) await showLoadingWhile('加载中...', model.applyTemplate(postId));
  }

  return (
    <PageAppBar
      title={
        state && <PageTitle isUnseen>{state.mode === 'edit' ? '编辑活动' : '发布活动'}</PageTitle>
      }
      leading={
        state && (
          <IconLabelButton icon={<ChevronDown size={28} />} name="离开" onClick={model.leave} />
        )
      }
      actions={
        hasTemplates && (
          <button
            type="button"
            className={styles.templates}
            disabled={model.isPublishing}
            onClick={takeTemplate}
          >
            📔历史模板
          </button>
        )
      }
    />
  );
}

function TemplateTabs({ model }: EditorPartProps) {
  const { templateKind } = model.state;
  // This tab may need a check and a purchase, so it is selected only once the model has changed;
  // until then it is marked busy. The way back to the quick template needs neither and is
  // immediate.
  const [chooseProfessional, isBusy] = useBusyAction(() => chooseProfessionalTemplate(model));
  return (
    <div className={styles.tabs} role="tablist" onKeyDown={chooseTabByKey} aria-label="模式">
      <button
        type="button"
        role="tab"
        aria-selected={templateKind === 'easily'}
        onClick={() => model.setTemplateKind('easily')}
      >
        <Zap size={20} aria-hidden />
        快捷
      </button>
      <button
        type="button"
        role="tab"
        aria-selected={templateKind === 'professional'}
        aria-busy={isBusy}
        onClick={chooseProfessional}
      >
        <Crown size={20} aria-hidden />
        专业
      </button>
    </div>
  );
}

/** Stays enabled while something is missing: a tap says what. */
function PublishButton({ model }: EditorPartProps) {
  return (
    <PillButton
      // A new button after a refusal: the second tap of a double tap must not replace what others have changed.
      key={model.refusalCount}
      tone="dark"
      className={model.missing ? styles.notReady : ''}
      onClick={model.publish}
    >
      {model.state.mode === 'edit' ? '编辑活动' : '发布活动'}
    </PillButton>
  );
}
