import { memo, type RefObject, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { ChatMessage } from '#/platform/chat/chatTypes';
import { LoadMoreRow } from '#/widgets/list/LoadMoreRow';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import type { PagedItems } from '#/widgets/viewModel/CursorPagedViewModel';
import { useViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import type { ChatInputModel } from '../input/ChatInputModel';
import type { ChatRoomViewModel } from './ChatRoomViewModel';
import { MessageRow, type MessageRowProps, MessageRowsSkeleton } from './MessageRow';
import styles from './messageList.module.css';
import { showsTime } from './messageTimes';

interface MessageListProps {
  room: ChatRoomViewModel;
  input: ChatInputModel;
}

/** Who is no further away from the newest message than this sees the next one come. */
const nearPx = 48;

/**
 * The scroller counts from its lower end, so that neither older messages nor what opens below it
 * moves what is read. The browser holds the place of whoever reads further up when a new one comes.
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
  return (
    <div className={styles.messages}>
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
            room={room}
            isNewest={place >= lines.length - linesOnScreen}
          />
        ))}
      </ul>
    </div>
  );
}

const linesOnScreen = 16;
/** Of a message that hasn't been drawn yet. */
const likelyHeight = 80;

/** Oldest first. */
const arrangeLines = (messages: readonly ChatMessage[], now: number) =>
  messages
    .map((message, index) => {
      const neighbours = { older: messages[index + 1], newer: messages[index - 1] };
      return { message, hasTime: showsTime(message, neighbours, now) };
    })
    .reverse();

interface MessageLineProps extends MessageRowProps {
  /** Is always drawn: the way down to it may be a jump. */
  isNewest: boolean;
}

/**
 * Far from what is in view only the height of a message remains. A wrong guess above what is read moves
 * nothing. Each comes and goes by itself: a slow phone has no time for more between two frames.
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
        // A covered page has no heights.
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
