/*
 * Shows one chat: the title bar, the messages, a note about a lost connection, and the input bar
 * or, in a dismissed group, a line in its place. The room model holds the conversation and its
 * message list, and the input model is shared by the list and the input bar. Text and clips go
 * from the input bar through `room.list.send` into that list. Whether the page is in sight decides
 * if messages count as read and if the connection is watched.
 */
import { CircleSlash, Ellipsis } from 'lucide-react';
import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { useAppLifecycle } from '#/navigation/appLifecycle';
import { PageTitle } from '#/navigation/PageTitle';
import { useClosePage, usePageInSight, usePageVisibility } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import { ImService } from '#/services/imService';
import { getService } from '#/services/locator';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { Page } from '#/widgets/controls/Page';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { usePageViewModel, useValue } from '#/widgets/viewModel/hooks';
import { ChatInputBar } from '../input/ChatInputBar';
import { ChatInputModel } from '../input/ChatInputModel';
import { UserMoreMenuButton } from '../people/UserMoreMenuButton';
import { type ChatRoomArgs, openGroupSettings } from '../routes';
import { ChatRoomViewModel } from './ChatRoomViewModel';
import styles from './chatRoom.module.css';
import { MessageList } from './MessageList';

export default function ChatRoomPage({ args }: PageProps<ChatRoomArgs>) {
  const { convID, convName, messages } = args;
  const room = usePageViewModel(() => new ChatRoomViewModel(convID, convName, messages));
  const input = usePageViewModel(() => new ChatInputModel());
  const isInSight = usePageInSight();
  // The list marks the chat as read when this turns true, and again for messages that arrive while
  // it stays true.
  useEffect(() => room.list.setInFront(isInSight), [room, isInSight]);
  // Otherwise the next messages would play unheard, too.
  useAppLifecycle({ onAppPaused: () => room.voices.stop() });
  useClosedReason(room);

  return (
    <Page className={styles.page} bar={<ChatRoomBar room={room} />}>
      <MessageList room={room} input={input} />
      {isInSight && <ConnectionNote />}
      {room.isDismissed ? (
        <p className={styles.dismissed}>
          <CircleSlash size={20} />
          无法在已解散的讨论组中发送消息
        </p>
      ) : (
        <ChatInputBar conversationId={convID} model={input} send={room.list.send} />
      )}
    </Page>
  );
}

function ChatRoomBar({ room }: { room: ChatRoomViewModel }) {
  // The bar depends on the kind of chat: a group gets its settings, a chat of two the menu to
  // block and report. A `memberCount` of 0 leaves out the brackets after the name.
  const { conversationId, isGroup, name, memberCount } = room;
  const closePage = useClosePage();

  async function openSettings() {
    const result = await openGroupSettings({ conversationId, title: name });
    // The settings answer with a truthy result when this page has to close, too. Just going back
    // from them keeps the chat open.
    if (result) await closePage();
  }

  return (
    <PageAppBar
      className={styles.bar}
      hasLine
      title={
        <PageTitle className={styles.title}>
          <span>{name}</span>
          {memberCount > 0 && `（${memberCount}）`}
        </PageTitle>
      }
      actions={
        isGroup ? (
          <IconLabelButton icon={<Ellipsis size={24} />} name="群聊设置" onClick={openSettings} />
        ) : (
          <UserMoreMenuButton conversation={{ id: conversationId }} />
        )
      }
    />
  );
}

/** Tells the reason and closes the page when the user can't be in the chat any more. */
function useClosedReason({ closedReason }: ChatRoomViewModel): void {
  const isVisible = usePageVisibility();
  const closePage = useClosePage();
  // A ref and not a state: it must change at once and needs no new render.
  const isSaid = useRef(false);
  // Without a dependency list this runs after each render. A reason that arrives while the page is
  // hidden therefore waits, and is told at the render that makes the page visible.
  useEffect(() => {
    if (!closedReason || !isVisible || isSaid.current) return;
    // Set before the dialog opens, as renders during the dialog would otherwise open a second one.
    isSaid.current = true;
    // The empty `cancelText` leaves one choice, and the page closes whatever the answer is.
    showConfirmDialog(closedReason, { confirmText: '知道了', cancelText: '' }).then(() =>
      closePage(),
    );
  });
}

/**
 * Exists only while the page is in sight, so the delay of the note starts again when the user
 * comes back.
 */
function ConnectionNote() {
  const isConnected = useValue(getService(ImService).isConnected);
  // `watchNetwork` is defined outside the component because React subscribes again whenever it
  // gets a different function.
  const isOnline = useSyncExternalStore(watchNetwork, () => navigator.onLine);
  // Either source alone is enough to show the note. Once both report a connection it is unmounted,
  // and the next loss waits the full delay again.
  return !(isConnected && isOnline) && <OfflineNote />;
}

/** A phone that opens a chat or wakes up needs this time to connect. */
const connectingMs = 2000;

/** Messages are sent later then. */
function OfflineNote() {
  const [isShown, setIsShown] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsShown(true), connectingMs);
    // A connection that returns after 1500 ms unmounts the note and clears the timer, so nothing
    // flashes up.
    return () => clearTimeout(timer);
  }, []);
  return (
    isShown && (
      <p className={styles.offline} role="status">
        网络断开了，消息会在恢复后自动发出
      </p>
    )
  );
}

/** Listens to the browser, too: it reports a lost network sooner than the chat client. */
function watchNetwork(listener: () => void): () => void {
  // The events only tell React to look again; the value itself comes from `navigator.onLine`. The
  // returned function must remove the same listener from both events, or it would outlive the
  // note.
  window.addEventListener('online', listener);
  window.addEventListener('offline', listener);
  return () => {
    window.removeEventListener('online', listener);
    window.removeEventListener('offline', listener);
  };
}
