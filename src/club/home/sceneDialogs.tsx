import { openChooseIdentityPage } from '#/merchant/routes';
import { waitForRest } from '#/navigation/rest';
import { openPostDetail } from '#/post/routes';
import { showImageHeaderDialog } from '#/widgets/dialog/imageHeaderDialog';
import { openClubEditInfoPage } from '../routes';
import accountOpenedUrl from './assets/account_opened.svg';
import guidanceUrl from './assets/guidance.svg';
import styles from './sceneDialogs.module.css';

/** Shows a dialog when the user comes from a finished step: an opened account or a first campaign. */
export async function showSceneDialog(scene: string, postId = ''): Promise<void> {
  if (scene !== 'opened' && scene !== 'showClubGuidance') return;
  await waitForRest();
  if (scene === 'opened') {
    await showImageHeaderDialog(accountOpenedUrl, { buttonLabel: '知道了~', hasArrow: false });
  } else {
    const content = <GuidanceSteps postId={postId} />;
    await showImageHeaderDialog(guidanceUrl, { content, hasTapZone: false, sideMargin: 40 });
  }
}

/** The steps open their pages above the dialog, so that it is still there for the next step. */
function GuidanceSteps({ postId }: { postId: string }) {
  const steps = [
    { text: '看看刚发布的活动', name: '去看看', open: () => openPostDetail({ postId }) },
    { text: '完善俱乐部资料', name: '去完善', open: openClubEditInfoPage },
    { text: '开通收款账户', name: '去开通', open: openChooseIdentityPage },
  ];
  return (
    <ol className={styles.steps}>
      {steps.map(({ text, name, open }) => (
        <li key={name}>
          {text}
          <button type="button" onClick={open}>
            <span>{name}</span>
          </button>
        </li>
      ))}
    </ol>
  );
}
