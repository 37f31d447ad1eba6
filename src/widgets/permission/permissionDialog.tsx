/*
 * Shows the dialogs around a permission: an explanation that asks for consent, and a guide to the
 * settings for when the browser no longer asks. Both take their wording from
 * `permissionRationaleTexts`. The explanation is an overlay that resolves with the user's answer.
 * The guide joins the titles, lists the steps and shows them in a confirm dialog.
 */
import { useId } from 'react';
import { navigation } from '#/navigation/navigator';
import closeUrl from '../assets/ic_close_trans.svg';
import { IconButton } from '../controls/IconButton';
import { PillButton } from '../controls/PillButton';
import { type ConfirmDialogButton, showConfirmDialog } from '../dialog/confirmDialog';
import { useAnswer } from '../dialog/useAnswer';
import styles from './permissionDialog.module.css';
import { type AppPermissionKind, permissionRationaleTexts } from './permissionTexts';

interface RationaleOptions {
  /** Adds where to allow it in the phone's settings. */
  hasSettingsHint?: boolean;
  /** The phone's service itself is off, such as location. */
  isServiceOff?: boolean;
}

/** Explains why the app needs a permission. A tap beside the dialog resolves with undefined. */
export function showPermissionRationaleDialog(
  kinds: readonly AppPermissionKind[],
  options: RationaleOptions = {},
): Promise<ConfirmDialogButton | undefined> {
  // `requestAppPermissions` goes on only after 'right', so the close button's 'left' and a tap
  // beside the dialog both end the request.
  return navigation.pushOverlay<ConfirmDialogButton>(
    <PermissionRationaleDialog kinds={kinds} {...options} />,
    { barrier: 'var(--color-shade-54)' },
  );
}

function PermissionRationaleDialog({
  kinds,
  ...options
}: RationaleOptions & { kinds: readonly AppPermissionKind[] }) {
  const answer = useAnswer();
  const titleId = useId();
  const textId = useId();
  const texts = kinds.map((kind) => permissionRationaleTexts[kind]);
  const titles = texts.map(({ title }) => title).join(' ');
  // The heading names all kinds, but only the first gives the icon: camera and microphone yield
  // '相机 麦克风' with the camera's icon. An empty list has no icon.
  const Icon = texts[0]?.icon;
  return (
    <div
      className={styles.dialog}
      role="alertdialog"
      aria-modal="true"
      aria-labelledby={titleId}
      aria-describedby={textId}
    >
      <div className={styles.card}>
        <div className={styles.icon}>{Icon && <Icon size={36} aria-hidden />}</div>
        <h2 id={titleId} className={styles.title}>
          开启{titles}
          {options.isServiceOff && '服务'}访问
        </h2>
        <p id={textId} className={styles.text}>
          {kinds.map((kind) => describe(kind, options)).join('\n')}
        </p>
        <div className={styles.footer}>
          <PillButton size="medium" className={styles.button} onClick={() => answer('right')}>
            立即开启
          </PillButton>
        </div>
      </div>
      <IconButton src={closeUrl} name="关闭" size={32} onClick={() => answer('left')} />
    </div>
  );
}

function describe(
  kind: AppPermissionKind,
  { hasSettingsHint, isServiceOff }: RationaleOptions,
): string {
  const { text, settingsHint } = permissionRationaleTexts[kind];
  // The settings hint takes precedence over `isServiceOff`. Each kind then adds two lines, so two
  // kinds make a text of four lines.
  if (hasSettingsHint) return `${text}\n${settingsHint}`;
  // Only 'location' gets the line about the location service; 'locationAlways' keeps its plain
  // text.
  return isServiceOff && kind === 'location' ? `${text}\n请在系统设置中开启位置服务` : text;
}

export async function showSettingsGuide(kinds: readonly AppPermissionKind[]): Promise<void> {
  // The titles become one name within a sentence, such as '相机、麦克风', so several permissions share
  // one list of steps.
  const titles = kinds.map((kind) => permissionRationaleTexts[kind].title).join('、');
  await showSettingsSteps(titles, listSettingsSteps(titles));
}

/** A web page can't open the browser's settings, so describe the way there. */
export function listSettingsSteps(name: string): string[] {
  // An app started from the home screen in standalone mode has no address bar, so its first step
  // leads through the phone's settings instead.
  const isInstalled = matchMedia('(display-mode: standalone)').matches;
  return [
    isInstalled ? '打开手机的设置，找到Peltra或浏览器' : '点按地址栏旁边的图标',
    `在“权限”或“网站设置”里允许${name}`,
    '回到这里，再试一次',
  ];
}

/**
 * The steps serve as React keys, so they must differ from each other.
 */
export async function showSettingsSteps(title: string, steps: readonly string[]): Promise<void> {
  // Waits until the dialog closes and ignores the answer. `askExplained` relies on this wait: it
  // reads the statuses again right afterwards.
  await showConfirmDialog(`怎样开启${title}`, {
    content: (
      <ol className={styles.steps}>
        {steps.map((step) => (
          <li key={step}>{step}</li>
        ))}
      </ol>
    ),
    confirmText: '知道了',
    cancelText: '',
  });
}
