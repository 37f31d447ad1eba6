import { create } from '@bufbuild/protobuf';
import { peltraClient } from '#/data/clients';
import {
  GetProfileV2RequestSchema,
  type GetProfileV2Response,
} from '#/proto/gen/peltra/profile_pb';
import { AccountService } from '#/services/accountService';
import { getService } from '#/services/locator';
import avatarUrl from '#/widgets/assets/avatar_placeholder.svg';
import { Page } from '#/widgets/controls/Page';
import { PillButton } from '#/widgets/controls/PillButton';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { AppImage } from '#/widgets/image/AppImage';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showTextToast } from '#/widgets/toast/toasts';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import styles from './profileTab.module.css';

class ProfileTabViewModel extends PagedListViewModel<GetProfileV2Response> {
  /** Without an id the backend answers for the person who asks. */
  protected load(): Promise<GetProfileV2Response> {
    return peltraClient().callGetProfileV2(create(GetProfileV2RequestSchema));
  }
}

export default function ProfileTabPage() {
  const model = usePageViewModel(() => new ProfileTabViewModel());
  return (
    <Page className={styles.page} bar={null}>
      <div className={styles.profile}>
        <ViewModelHost model={model}>
          {(profile) => <ProfileCard profile={profile} />}
        </ViewModelHost>
      </div>
      <PillButton className={styles.logout} tone="plain" onClick={confirmLogout}>
        退出登录
      </PillButton>
    </Page>
  );
}

function ProfileCard({ profile }: { profile: GetProfileV2Response }) {
  const { base, followingCount, followerCount, praisedCount, tags } = profile;
  const counts = [
    ['关注', followingCount],
    ['粉丝', followerCount],
    ['夸过我', praisedCount],
  ] as const;
  return (
    <section className={styles.card}>
      <AppImage
        className={styles.avatar}
        src={base?.avatarUrl}
        width={88}
        height={88}
        radius="circle"
        placeholder={avatarUrl}
      />
      <h1 className={styles.nickname}>{base?.nickname || '新朋友'}</h1>
      {base?.sign && <p className={styles.sign}>{base.sign}</p>}
      <dl className={styles.counts}>
        {counts.map(([name, count]) => (
          <div key={name}>
            <dt>{name}</dt>
            <dd>{count}</dd>
          </div>
        ))}
      </dl>
      {tags.length > 0 && (
        <ul className={styles.tags}>
          {tags.map((tag) => (
            <li key={tag}>{tag}</li>
          ))}
        </ul>
      )}
    </section>
  );
}

async function confirmLogout() {
  const answer = await showConfirmDialog('确定退出登录吗？', {
    message: '退出登录后，会无法及时收到活动消息哦',
  });
  if (answer === 'left') return;
  await awaitViewStateWithToast(getService(AccountService).logoutAndShowLogin(), () =>
    showTextToast('退出登录成功'),
  );
}
