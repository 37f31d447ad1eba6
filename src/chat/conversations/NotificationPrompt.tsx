/*
 * Places a request for notifications above its children, based on the phone's permission and a
 * stored mark for having closed it. Resuming the app, the allow button and the close button don't
 * set the result themselves: each runs the same check again.
 */
import { type ReactNode, useState } from 'react';
import { appKeyValueCache } from '#/data/stores/keyValueCache';
import { useAppLifecycle } from '#/navigation/appLifecycle';
import closeUrl from '#/widgets/assets/ic_close.svg';
import { IconButton } from '#/widgets/controls/IconButton';
import { PillButton } from '#/widgets/controls/PillButton';
import {
  checkPermissionStatuses,
  requestAppPermissions,
} from '#/widgets/permission/appPermissions';
import styles from './messageTab.module.css';

const closedKey = 'show_request_notification';

/**
 * Asks the user to allow notifications. Disappears for ever when they close it. The content below waits until the phone
 * knows whether to ask, since it would move down otherwise.
 */
export function NotificationPrompt({ children }: { children: ReactNode }) {
  const [isShown, setIsShown] = useState<boolean>();
  const refresh = async () => setIsShown(await shouldShowNotificationPrompt());
  // The permission may have been changed in the system settings while the app was in the
  // background.
  useAppLifecycle({ onAppResumed: refresh });
  // Undefined means not checked yet, while false renders the children without the prompt.
  if (isShown === undefined) return null;

  async function open() {
    await requestAppPermissions(['notification']);
    await refresh();
  }

  async function close() {
    // Awaited before the check, which reads this key and could otherwise still find the old value.
    await appKeyValueCache.putKeyValue(closedKey, true);
    await refresh();
  }

  return (
    <>
      {isShown && (
        <aside className={styles.prompt}>
          <span className={styles.plea}>开启推送通知，不错失重要消息～</span>
          <PillButton size="small" tone="dark" className={styles.allow} onClick={open}>
            去开启
          </PillButton>
          <IconButton src={closeUrl} name="关闭" size={24} onClick={close} />
        </aside>
      )}
      {children}
    </>
  );
}

async function shouldShowNotificationPrompt(): Promise<boolean> {
  const status = (await checkPermissionStatuses(['notification'])).get('notification');
  // Any other status, or none at all, hides the prompt without reading the cache.
  if (status !== 'denied' && status !== 'permanentlyDenied') return false;
  // A key that was never written isn't true, so the prompt appears by default.
  return (await appKeyValueCache.readKeyValueBool(closedKey)) !== true;
}
