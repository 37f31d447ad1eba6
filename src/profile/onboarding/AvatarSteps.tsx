/*
 * Two onboarding steps for the avatar: the first asks for a picture beside an example, the second
 * shows the chosen one and lets the user replace it or enter the app. Both work on the same model,
 * and share their titles.
 */
import { PageTitle } from '#/navigation/PageTitle';
import { PillButton } from '#/widgets/controls/PillButton';
import { AppImage } from '#/widgets/image/AppImage';
import exampleUrl from '../assets/avatar_example.svg';
import type { StepProps } from './CompleteProfilePage';
import styles from './onboarding.module.css';

/**
 * Changing the avatar here passes goNext as true, to move on from this step once there is a
 * picture.
 */
export function AvatarUploadStep({ model }: StepProps) {
  return (
    <>
      <AvatarTitles subtitle="好的头像可以表达有趣的你，如：" />
      <img className={styles.example} src={exampleUrl} alt="四张有趣的头像" />
      <PillButton className={styles.wide} onClick={() => model.changeAvatar({ goNext: true })}>
        上传头像
      </PillButton>
    </>
  );
}

/**
 * Replacing the picture passes goNext as false, since this step already shows the result; leaving
 * is up to the button below.
 */
export function AvatarPreviewStep({ model }: StepProps) {
  return (
    <>
      <AvatarTitles subtitle="好的头像可以表达有趣的你" />
      <div className={styles.preview}>
        <AppImage className={styles.avatar} src={model.avatarUrl} alt="我的头像" radius={16} />
        <PillButton
          className={styles.change}
          size="small"
          tone="dark"
          onClick={() => model.changeAvatar({ goNext: false })}
        >
          更换
        </PillButton>
      </div>
      <PillButton className={styles.wide} onClick={model.enterMainPage}>
        进入Peltra
      </PillButton>
    </>
  );
}

function AvatarTitles({ subtitle }: { subtitle: string }) {
  return (
    <>
      <PageTitle className={styles.title}>上传一张有趣的头像</PageTitle>
      <p className={styles.subtitle}>{subtitle}</p>
    </>
  );
}
