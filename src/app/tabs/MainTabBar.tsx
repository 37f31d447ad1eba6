/*
 * Draws the bar of main tabs and the unread badge on the messages tab. The bar holds no selection
 * of its own: `current` comes in from the page, and a tap only calls `onTap`. The badge adds the
 * unread chats to the unread club messages, both of which it observes through services. It also
 * starts the chat once the browser is idle, so the chat depends on the badge being mounted.
 */
import { useEffect } from 'react';
import { useRefreshOnReturn } from '#/navigation/pageHooks';
import { whenIdle } from '#/platform/whenIdle';
import { ImService } from '#/services/imService';
import { getService } from '#/services/locator';
import { type MainTab, mainTabs } from '#/services/mainTabs';
import { UserStateService } from '#/services/userState';
import { CountBadge } from '#/widgets/text/CountBadge';
import { useValue } from '#/widgets/viewModel/hooks';
import chatUrl from '../assets/ic_tabbar_chat.svg';
import chatSelectedUrl from '../assets/ic_tabbar_chat_sel.svg';
import peltraUrl from '../assets/ic_tabbar_peltra.svg';
import peltraSelectedUrl from '../assets/ic_tabbar_peltra_sel.svg';
import profileUrl from '../assets/ic_tabbar_profile.svg';
import profileSelectedUrl from '../assets/ic_tabbar_profile_sel.svg';
import togetherUrl from '../assets/ic_tabbar_together.svg';
import togetherSelectedUrl from '../assets/ic_tabbar_together_sel.svg';
import { currentTranslations } from '../translations';
import styles from './mainTabs.module.css';

/**
 * Typed as a full record, like the labels below, so that a new tab without its icons or label
 * fails to compile.
 */
const icons: Record<MainTab, { icon: string; selectedIcon: string }> = {
  peltra: { icon: peltraUrl, selectedIcon: peltraSelectedUrl },
  together: { icon: togetherUrl, selectedIcon: togetherSelectedUrl },
  messages: { icon: chatUrl, selectedIcon: chatSelectedUrl },
  mine: { icon: profileUrl, selectedIcon: profileSelectedUrl },
};

interface MainTabBarProps {
  current: MainTab;
  isVisible: boolean;
  /**
   * Also called for the tab that is already open.
   */
  onTap: (tab: MainTab) => void;
}

export function MainTabBar({ current, isVisible, onTap }: MainTabBarProps) {
  const { bottom } = currentTranslations().core.navigation;
  const labels: Record<MainTab, string> = {
    peltra: bottom.peltra,
    together: '路线',
    messages: bottom.messages,
    mine: bottom.profile,
  };
  // A hidden bar stays mounted but takes no taps or focus. Removing it instead would unmount the
  // badge, and with it the effect that opens the chat.
  return (
    <nav className={styles.bar} inert={!isVisible}>
      {mainTabs.map((tab) => {
        // The images have an empty `alt`, so a screen reader learns the open tab from
        // `aria-current`, not from the icon.
        const isCurrent = tab === current;
        const { icon, selectedIcon } = icons[tab];
        return (
          <button
            key={tab}
            type="button"
            className={styles.item}
            aria-current={isCurrent ? 'page' : undefined}
            onClick={() => onTap(tab)}
          >
            <img src={isCurrent ? selectedIcon : icon} width={24} height={24} alt="" />
            {labels[tab]}
            {tab === 'messages' && <MainTabUnreadBadge isTabOpen={isCurrent} />}
          </button>
        );
      })}
    </nav>
  );
}

/** On a busy phone, the chat starts after this time, so that new messages are shown. */
const maxChatDelayMs = 5000;

function MainTabUnreadBadge({ isTabOpen }: { isTabOpen: boolean }) {
  // `openChat` is a dependency of the effect below, so it must be the same function at each
  // render. Otherwise each render would schedule the start again.
  const { openChat, totalUnreadCount } = getService(ImService);
  const { clubMessageCount, managedClubs, refreshClubMessages } = getService(UserStateService);
  // Two unread club messages and three unread chats show as 5.
  const count = useValue(clubMessageCount) + useValue(totalUnreadCount);
  // An open tab refreshes itself. The chat pushes its count, but the messages of clubs are requested here. After the user
  // has lost the last club, one more request clears their count.
  const hasMessages = () => managedClubs.getValue().length > 0 || clubMessageCount.getValue() > 0;
  useRefreshOnReturn(() => !isTabOpen && hasMessages() && refreshClubMessages());
  // The chat is loaded after the first screen.
  useEffect(
    () =>
      whenIdle(
        () => void openChat().catch((error) => console.debug('no chats yet:', error)),
        maxChatDelayMs,
      ),
    [openChat],
  );
  return (
    <span className={styles.unread}>
      <CountBadge count={count} overflow="numberPlus" />
    </span>
  );
}
