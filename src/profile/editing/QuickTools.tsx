/*
 * Builds a row of developer buttons from one map of label to action. Some actions open a page
 * directly or switch the environment. The others go through `openCopiedId`, which takes the id
 * from the clipboard, so an id has to be copied before the button is pressed.
 */
import { openClubHomePage } from '#/club/routes';
import { getEnvConfig } from '#/data/stores/configDatabase';
import { openRoute } from '#/navigation/openRoute';
import { openPostDetail } from '#/post/routes';
import { logViewerRoute } from '#/together/recording/routes';
import { togetherDebugRoute } from '#/together/route/routes';
import { FormSection } from '#/widgets/row/FormSection';
import { showTextToast } from '#/widgets/toast/toasts';
import { openProfilePage } from '../routes';
import { toggleEnvironment } from '../settings/toggleEnvironment';
import styles from './editProfile.module.css';

/** Shortcuts for developers. */
export function QuickTools() {
  // The keys are both the button texts and the React keys, so two tools can't share a label.
  // `toggleEnvironment` is passed as it is and receives the click event.
  const tools = {
    [`切换环境（当前环境: ${getEnvConfig().envName}）`]: toggleEnvironment,
    前往活动详情页: () => openCopiedId((campaignId) => openPostDetail({ campaignId })),
    前往用户主页: () => openCopiedId((id) => openProfilePage(id)),
    前往俱乐部主页: () => openCopiedId((id) => openClubHomePage(id)),
    查看一起日志: () => openRoute(logViewerRoute),
    一起运动debug: () => openRoute(togetherDebugRoute),
  };
  return (
    <FormSection title="快捷工具">
      <div className={styles.tools}>
        {Object.entries(tools).map(([name, open]) => (
          <button key={name} type="button" onClick={open}>
            {name}
          </button>
        ))}
      </div>
    </FormSection>
  );
}

async function openCopiedId(open: (id: string) => unknown): Promise<void> {
  // A refused clipboard read counts as an empty text, so it ends in the same toast as an empty or
  // blank clipboard.
  const id = await navigator.clipboard.readText().catch(() => '');
  if (id.trim()) open(id.trim());
  else showTextToast('id为空');
}
