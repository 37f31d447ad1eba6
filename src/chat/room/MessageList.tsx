import { memo, type RefObject, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { usePresentTime } from '#/navigation/pageHooks';
import type { ChatMessage } from '#/platform/chat/chatTypes';
import { LoadMoreRow } from '#/widgets/list/LoadMoreRow';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import type { PagedItems } from '#/widgets/viewModel/CursorPagedViewModel';
import { useViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import type { ChatInputModel } from '../input/ChatInputModel';
import { digestMessage } from '../shared/messageDigest';
import type { ChatRoomViewModel } from './ChatRoomViewModel';
import { describeGroupTips } from './groupTipsText';
import { MessageRow, type MessageRowProps, MessageRowsSkeleton } from './MessageRow';
import styles from './messageList.module.css';
import { showsTime } from './messageTimes';

interface MessageListProps {
  room: ChatRoomViewModel;
  input: ChatInputModel;
}

/** Scroll to a new message only if the reader is within this distance of the end. */
const nearPx = 48;

/**
 * The list is scrolled from its lower end, so older messages and an opening panel don't move the visible ones. When a
 * new message comes, the browser keeps the position of a reader who is further up.
 */
export function MessageList({ room, input }: MessageListProps) {
  const scroller = useRef<HTMLDivElement>(null);
  const isNear = useRef(true);
  const { sentCount, viewState } = useViewModel(room.list);
  const { panel } = useViewModel(input);
  const newestId = viewState.data?.items[0]?.id;

  const isPanelOpen = panel !== 'none' && panel !== 'voice';

  useLayoutEffect(() => {
    if (newestId && isNear.current) showNewest(scroller);
  }, [newestId]);
  useLayoutEffect(() => {
    if (sentCount > 0) showNewest(scroller);
  }, [sentCount]);
  useLayoutEffect(() => {
    if (isPanelOpen) showNewest(scroller);
  }, [isPanelOpen]);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the panels have buttons that close them
    // biome-ignore lint/a11y/useKeyWithClickEvents: as above
    <div
      ref={scroller}
      className={styles.scroller}
      data-scrolls
      onScroll={({ currentTarget }) => {
        isNear.current = currentTarget.scrollTop > -nearPx;
      }}
      onClick={() => input.closeChatInputPanels()}
    >
      <ViewModelHost model={room.list} loading={<MessageRowsSkeleton />}>
        {(page) =>
          page.items.length > 0 ? (
            <Messages room={room} page={page} />
          ) : (
            <EmptyStateView title="还没聊过天" message="打个招呼，约着一起出去玩吧～" />
          )
        }
      </ViewModelHost>
    </div>
  );
}

const showNewest = (scroller: RefObject<HTMLElement | null>) =>
  scroller.current?.scrollTo({ top: 0 });

interface MessagesProps {
  room: ChatRoomViewModel;
  page: PagedItems<ChatMessage>;
}

function Messages({ room, page }: MessagesProps) {
  const { items, nextCursor } = page;
  const lines = useMemo(() => arrangeLines(items, Date.now()), [items]);
  const day = usePresentTime().toDateString();
  const today = useMemo(() => new Date(day), [day]);
  return (
    <div className={styles.messages}>
      <Announcement newest={items[0]} ownId={room.list.ownId} />
      {nextCursor && (
        <div className={styles.older}>
          <LoadMoreRow page={page} onLoad={room.list.loadNextPage} />
        </div>
      )}
      <ul>
        {lines.map(({ message, hasTime }, place) => (
          <MessageLine
            key={message.id}
            message={message}
            hasTime={hasTime}
            today={today}
            room={room}
            isNewest={place >= lines.length - linesOnScreen}
          />
        ))}
      </ul>
    </div>
  );
}

/**
 * For screen readers: what others write while the chat is open, and that an own message was refused. The list itself
 * would also read older messages as they load.
 */
function Announcement({ newest, ownId }: { newest: ChatMessage | undefined; ownId: string }) {
  const firstId = useRef(newest?.id);
  return (
    <p data-unseen role="status">
      {newest && newest.id !== firstId.current && announce(newest, ownId)}
    </p>
  );
}

function announce({ sender, status, content }: ChatMessage, ownId: string): string {
  if (sender.userId === ownId) return status === 'failed' ? '没有发送成功' : '';
  if (content.kind === 'groupTips') return describeGroupTips(content.tips);
  return `${sender.nickname ?? ''}：${digestMessage(content)}`;
}

const linesOnScreen = 16;
/** The assumed height of a message that wasn't drawn yet, in pixels. */
const likelyHeight = 80;

/** Returns the oldest message first. */
const arrangeLines = (messages: readonly ChatMessage[], now: number) =>
  messages
    .map((message, index) => {
      const neighbours = { older: messages[index + 1], newer: messages[index - 1] };
      return { message, hasTime: showsTime(message, neighbours, now) };
    })
    .reverse();

interface MessageLineProps extends MessageRowProps {
  /** True for the last messages. They are always drawn, since the list may jump to them. */
  isNewest: boolean;
}

/**
 * Draws a message only near the viewport. Elsewhere only its height remains. A wrong height above the viewport doesn't
 * move the visible messages. Each message is drawn separately, since a slow phone has no time for more between two
 * frames.
 */
const MessageLine = memo(function MessageLine({ isNewest, ...row }: MessageLineProps) {
  const line = useRef<HTMLLIElement>(null);
  const [restHeight, setRestHeight] = useState<number | undefined>(likelyHeight);
  const emptyHeight = isNewest ? undefined : restHeight;

  useEffect(() => {
    if (isNewest || !line.current) return;
    const observer = new IntersectionObserver(
      (changes) => {
        const { isIntersecting, boundingClientRect } = changes.at(-1) as IntersectionObserverEntry;
        if (isIntersecting) setRestHeight(undefined);
        // On a covered page, all heights are 0.
        else if (boundingClientRect.height > 0) setRestHeight(boundingClientRect.height);
      },
      { root: line.current.closest('[data-scrolls]'), rootMargin: '100% 0px' },
    );
    observer.observe(line.current);
    return () => observer.disconnect();
  }, [isNewest]);

  return (
    <li ref={line} style={{ height: emptyHeight }}>
      {emptyHeight === undefined && <MessageRow {...row} />}
    </li>
  );
});
