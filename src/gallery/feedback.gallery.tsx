/*
 * Shows how the app talks back to its user: toasts, dialogs, permission prompts, and the loading,
 * skeleton, error and empty views. Most examples are buttons that start one call, and small
 * helpers wait for a dialog's answer and show it as a toast. Two samples fail on their first try
 * on purpose, a save inside a dialog and a load in a view model, so that the way back from a
 * failure can be tried by hand.
 */
import { ClubCardSkeleton } from '#/club/shared/ClubCardSkeleton';
import { AppException, ErrorCode } from '#/data/errors';
import { FeedItemCardSkeleton } from '#/post/shared/FeedItemCardSkeleton';
import { PillButton } from '#/widgets/controls/PillButton';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { showImageHeaderDialog } from '#/widgets/dialog/imageHeaderDialog';
import { showTextInputDialog } from '#/widgets/dialog/textInputDialog';
import { AppImage } from '#/widgets/image/AppImage';
import {
  showPermissionRationaleDialog,
  showSettingsGuide,
} from '#/widgets/permission/permissionDialog';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { ErrorStateView } from '#/widgets/stateViews/ErrorStateView';
import { LoadingView } from '#/widgets/stateViews/LoadingView';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { buildSuccessToastOptions } from '#/widgets/toast/successToast';
import {
  hideLoadingToast,
  showLoadingToast,
  showTextToast,
  showToastWithOptions,
} from '#/widgets/toast/toasts';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import styles from './gallery.module.css';
import { pictures } from './samples';

/**
 * The result of run is typed unknown and ignored, so functions that return a promise fit as well
 * as those that return nothing.
 */
function Demo({ name, run }: { name: string; run: () => unknown }) {
  return (
    <PillButton size="small" tone="plain" onClick={run}>
      {name}
    </PillButton>
  );
}

/**
 * Takes its parameter list from showConfirmDialog, so a change to that signature is checked here
 * too. The toast shows whatever the dialog resolves to once it is closed.
 */
async function ask(...question: Parameters<typeof showConfirmDialog>) {
  showTextToast(await showConfirmDialog(...question));
}

/** The first attempt to save fails, and the dialog must keep the text. */
function askForName() {
  // Lives in the closure of one call, so every opening of the dialog counts from zero and fails
  // once again.
  let tries = 0;
  return showTextInputDialog('给路线起个名字', {
    initialValue: '九溪',
    maxLength: 12,
    // The returned boolean tells the dialog whether the text was saved. The first call makes tries
    // 1 and returns false, the second makes it 2 and returns true.
    save: async () => {
      // A short wait, so that the time during which a save is running can be seen.
      await new Promise((resolve) => setTimeout(resolve, 300));
      tries += 1;
      if (tries === 1) showTextToast('没有保存成功，请再试一次');
      return tries > 1;
    },
  });
}

/**
 * Takes the promise itself, so callers can pass a dialog call directly. Only null or undefined is
 * replaced by the fallback text; any string that was entered is shown as it is.
 */
async function tellText(answer: Promise<string | undefined>) {
  showTextToast((await answer) ?? '没有回答');
}

/** The first load fails. */
class WeatherViewModel extends PagedListViewModel<string> {
  /**
   * Kept on the instance, so a retry on the same model goes on counting, while a newly created
   * model fails on its first load again.
   */
  private tries = 0;

  protected async load(): Promise<string> {
    // Long enough for the loading state to be seen before the failure or the answer replaces it.
    await new Promise((resolve) => setTimeout(resolve, 800));
    // Counted before the check, so the first load sees 1 and throws, and the second sees 2 and
    // returns the weather.
    this.tries += 1;
    if (this.tries === 1) throw new AppException('天气还在路上');
    return '周六 晴 18°';
  }
}

/**
 * The host receives the model and calls its child function with the loaded value, so this
 * component handles neither loading nor failure itself.
 */
function Weather() {
  const model = usePageViewModel(() => new WeatherViewModel());
  return <ViewModelHost model={model}>{(weather) => <strong>{weather}</strong>}</ViewModelHost>;
}

/**
 * Confirm dialogs are tried with a title only, a message only, and a message of 200 characters,
 * ten repeated twenty times. The reason dialog's maxLength of 40 matches the limit named in its
 * hint. The two error views differ in code and message, network against server, and both offer a
 * retry that only shows a toast.
 */
export const examples = {
  Toasts: (
    <div className={styles.row}>
      <Demo name="文字" run={() => showTextToast('活动已取消')} />
      <Demo
        name="长文字"
        run={() => showTextToast('网络好像不太稳定，刚才写的内容已经为你保留，请稍后再试一次')}
      />
      <Demo
        name="底部"
        run={() => showToastWithOptions({ text: '已保存到相册', position: 'bottom' })}
      />
      <Demo
        name="成功"
        run={() => showToastWithOptions(buildSuccessToastOptions('登录成功', '去管理你的活动吧~'))}
      />
      <Demo name="加载中" run={() => showLoadingToast({ duration: 3000 })} />
      <Demo
        name="失败后收起"
        run={() => {
          // No duration is passed here, unlike in the example before; the timer below takes the
          // toast away after one second.
          showLoadingToast({ message: '登录中...' });
          setTimeout(() => {
            // The text comes first and the hiding second, so this tries out whether a newer text
            // toast stays when the loading toast is hidden after it. Swapping the two calls would
            // no longer show that.
            showTextToast('验证码不正确');
            hideLoadingToast();
          }, 1000);
        }}
      />
    </div>
  ),
  showConfirmDialog: (
    <div className={styles.row}>
      <Demo
        name="标题和说明"
        run={() =>
          ask('确定退出俱乐部吗？', { message: '退出后将不再收到活动通知，也看不到俱乐部相册。' })
        }
      />
      <Demo name="只有标题" run={() => ask('清空全部聊天记录？', { confirmText: '清空' })} />
      <Demo
        name="只有说明"
        run={() => ask('', { message: '名额已满，看看别的活动吧。', cancelText: '' })}
      />
      <Demo
        name="很长"
        run={() =>
          ask('这是一个特别特别长的标题，两行也放不下，所以在第二行的末尾被截断了，对吧？', {
            message: '山高水长，路在脚下。'.repeat(20),
          })
        }
      />
    </div>
  ),
  showTextInputDialog: (
    <div className={styles.row}>
      <Demo
        name="移出理由"
        run={() =>
          tellText(
            showTextInputDialog('确定将TA移出活动?', {
              hint: '填写移出理由可以让用户知道如何满足报名要求（40字，选填）',
              maxLength: 40,
            }),
          )
        }
      />
      <Demo name="第一次存不上" run={() => tellText(askForName())} />
    </div>
  ),
  showImageHeaderDialog: (
    <div className={styles.row}>
      <Demo
        name="带按钮"
        run={() => showImageHeaderDialog(pictures.wide, { buttonLabel: '知道了~' })}
      />
      <Demo
        name="只有图片"
        run={() => showImageHeaderDialog(pictures.tall, { closesOnBarrierTap: true })}
      />
    </div>
  ),
  showPermissionRationaleDialog: (
    <div className={styles.row}>
      <Demo name="相机" run={() => showPermissionRationaleDialog(['camera'])} />
      <Demo
        name="拒绝过"
        run={() => showPermissionRationaleDialog(['microphone'], { hasSettingsHint: true })}
      />
      <Demo
        name="服务已关"
        run={() => showPermissionRationaleDialog(['location'], { isServiceOff: true })}
      />
      <Demo name="两种" run={() => showPermissionRationaleDialog(['location', 'notification'])} />
      <Demo name="设置说明" run={() => showSettingsGuide(['camera'])} />
    </div>
  ),
  'ViewModelHost: loads, fails, and loads when asked again': (
    <div className={styles.tall}>
      <Weather />
    </div>
  ),
  LoadingView: <LoadingView />,
  'Skeleton, in the shape of three rows': (
    <Skeleton count={3} gap={12}>
      <div className={styles.row}>
        <AppImage src={undefined} width={48} height={48} radius="circle" />
        <div>
          <SkeletonText width={120} />
          <SkeletonText width={200} />
        </div>
      </div>
    </Skeleton>
  ),
  'Skeleton, of a campaign': (
    <Skeleton>
      <FeedItemCardSkeleton />
    </Skeleton>
  ),
  'Skeleton, of a club': (
    <Skeleton>
      <ClubCardSkeleton />
    </Skeleton>
  ),
  'ErrorStateView, without a network': (
    <div className={styles.tall}>
      <ErrorStateView
        failure={{ code: ErrorCode.network, message: '出错了，请稍后重试' }}
        onRetry={() => showTextToast('再试一次')}
      />
    </div>
  ),
  'ErrorStateView, anything else': (
    <div className={styles.tall}>
      <ErrorStateView
        failure={{ code: ErrorCode.server, message: '服务器异常' }}
        onRetry={() => showTextToast('再试一次')}
      />
    </div>
  ),
  EmptyStateView: (
    <div className={styles.tall}>
      <EmptyStateView title="你的票夹空空的" message="快去买票参加活动吧" />
    </div>
  ),
};
