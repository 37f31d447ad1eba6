/*
 * Shows the user's own profile tab: a card with figures and tags, the ticket wallet, and the row
 * for the current club. The view model begins with the profile that can be read at once, then
 * replaces it when a fetch succeeds. The same refresh serves the start, the return to the page,
 * pulling the list and the end of tag editing, so these paths all update one field and notify the
 * page.
 */
import { ScanLine, Settings } from 'lucide-react';
import { showProfessionalExpiringIfDue } from '#/club/routes';
import { wrapAsViewState } from '#/data/viewState';
import { openRoute } from '#/navigation/openRoute';
import { usePageReturn } from '#/navigation/pageHooks';
import { UserType } from '#/proto/gen/peltra/person_pb';
import type { GetProfileV2Response } from '#/proto/gen/peltra/profile_pb';
import { openTicketWallet } from '#/ticket/routes';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { Page } from '#/widgets/controls/Page';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { RefreshableListView } from '#/widgets/list/RefreshableListView';
import { Avatar } from '#/widgets/people/Avatar';
import { FormRow } from '#/widgets/row/FormRow';
import { FormSection } from '#/widgets/row/FormSection';
import { FigureGrid } from '#/widgets/text/FigureGrid';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { CurrentClubRow } from './CurrentClubRow';
import { openTagEditor } from './editing/tags/tagEditorSheet';
import { fetchOwnProfile, readOwnProfile } from './profileRepository';
import styles from './profileTab.module.css';
import { scanLoginRoute, settingsRoute } from './routes';

class ProfileTabViewModel extends BaseViewModel {
  /**
   * Read synchronously, so the first render already has a profile object to work with and needs no
   * loading state.
   */
  profile = readOwnProfile();

  /**
   * The refresh isn't awaited, so the check for an expiring professional doesn't wait for the
   * network.
   */
  override onStart(): void {
    this.refresh();
    showProfessionalExpiringIfDue();
  }

  /** False without an answer: the page stays as last seen. */
  readonly refresh = async (): Promise<boolean> => {
    // The wrapper turns a failed fetch into a state without data, so a failure ends in the same
    // early return as an answer without a base. Neither overwrites the profile on screen.
    const { data } = await wrapAsViewState(fetchOwnProfile());
    if (!data?.base) return false;
    // The field must be set before notify, because the page reads it when it renders again.
    this.profile = data;
    this.notify();
    return true;
  };
}

/**
 * The method refresh is taken off the model here and passed around as a bare function. That works
 * because it is an arrow property, bound to its instance; an ordinary method would lose its this.
 */
export default function ProfileTabPage() {
  const { profile, refresh } = usePageViewModel(() => new ProfileTabViewModel());
  usePageReturn(refresh);
  // An absent base compares as not a club user, so the scan button stays hidden until the profile
  // says otherwise.
  const isClubUser = profile.base?.userType === UserType.CLUB;
  return (
    <Page
      className={styles.page}
      bar={
        <PageAppBar
          hasBackButton={false}
          leading={isClubUser && <ScanButton />}
          actions={<SettingsButton />}
        />
      }
    >
      <RefreshableListView onRefresh={refresh}>
        <div className={styles.profile}>
          <ProfileCard profile={profile} onTagsEdited={refresh} />
          <FormSection className={styles.rows}>
            <FormRow
              title="我的票夹"
              onClick={() => openTicketWallet({ isArchivedTickets: false })}
            />
          </FormSection>
          <CurrentClubRow className={styles.rows} />
        </div>
      </RefreshableListView>
    </Page>
  );
}

/** Logs in to the web pages on which clubs are managed. */
function ScanButton() {
  return (
    <IconLabelButton
      className={styles.scan}
      icon={<ScanLine size={24} aria-hidden />}
      name="扫一扫"
      onClick={() => openRoute(scanLoginRoute)}
    />
  );
}

function SettingsButton() {
  return (
    <IconLabelButton
      icon={<Settings size={24} aria-hidden />}
      name="设置"
      onClick={() => openRoute(settingsRoute)}
    />
  );
}

interface ProfileCardProps {
  profile: GetProfileV2Response;
  /**
   * Called once the tag editor's promise resolves. The result is ignored, so the page can pass its
   * refresh directly.
   */
  onTagsEdited: () => unknown;
}

/**
 * Copes with a profile without a base: the nickname falls back to a greeting name, also when it is
 * empty, and the signature is left out. The tag texts serve as list keys, so they need to be
 * distinct. The last list item is the button that opens the editor with the current tags.
 */
function ProfileCard({ profile, onTagsEdited }: ProfileCardProps) {
  const { base, followingCount, followerCount, praisedCount, tags } = profile;
  const counts = [
    { caption: '关注', value: followingCount },
    { caption: '粉丝', value: followerCount },
    { caption: '夸过我', value: praisedCount },
  ];
  return (
    <section className={styles.card}>
      <Avatar className={styles.avatar} url={base?.avatarUrl} size={88} />
      <h1 className={styles.nickname}>{base?.nickname || '新朋友'}</h1>
      {base?.sign && <p className={styles.sign}>{base.sign}</p>}
      <FigureGrid className={styles.counts} figures={counts} />
      <ul className={styles.tags}>
        {tags.map((tag) => (
          <li key={tag}>{tag}</li>
        ))}
        <li className={styles.addTag}>
          <button type="button" onClick={() => openTagEditor(tags).then(onTagsEdited)}>
            {tags.length > 0 ? '新增标签' : '选择个性标签，丰富有趣的你'}
          </button>
        </li>
      </ul>
    </section>
  );
}
