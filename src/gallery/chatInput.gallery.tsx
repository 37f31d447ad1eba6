import { useRef, useState } from 'react';
import { ChatInputBar } from '#/chat/input/ChatInputBar';
import { ChatInputModel } from '#/chat/input/ChatInputModel';
import { appKeyValueCache, userKeyValueCache } from '#/data/stores/keyValueCache';
import type { OutgoingContent } from '#/platform/chat/chatTypes';
import { Page } from '#/widgets/controls/Page';
import { showTextToast } from '#/widgets/toast/toasts';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import styles from './gallery.module.css';

appKeyValueCache.openKeyValueBox('gallery app');
userKeyValueCache.openKeyValueBox('gallery');

function describe(content: OutgoingContent): string {
  if (content.kind === 'txt') return content.text;
  const { type, size } = content.file;
  const facts = 'width' in content ? `${content.width} × ${content.height}` : '';
  const length = 'seconds' in content ? `${content.seconds}"` : '';
  return [content.kind, type, size > 0 ? '' : 'empty', facts, length].filter(Boolean).join(' ');
}

/** The time that a busy phone needs to store a message. */
const storingMs = 300;

/** A chat without answers. Messages that begin with "x" fail, and so does the first voice message. */
export default function Chat() {
  const model = usePageViewModel(() => new ChatInputModel());
  const [messages, setMessages] = useState<readonly string[]>(['明天几点集合？', '七点，地铁口见']);

  const hasHeardVoice = useRef(false);

  async function send(...contents: OutgoingContent[]): Promise<boolean> {
    await new Promise((resolve) => setTimeout(resolve, storingMs));
    const added = contents.map(describe);
    const isFirstVoice = contents[0]?.kind === 'audio' && !hasHeardVoice.current;
    hasHeardVoice.current ||= isFirstVoice;
    const canSend = !added[0]?.startsWith('x') && !isFirstVoice;
    if (canSend) setMessages((sent) => [...sent, ...added]);
    else showTextToast('发送失败');
    return canSend;
  }

  return (
    <Page title="ChatInputBar">
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: back closes the panels too */}
      <ul className={styles.messages} data-scrolls onClick={() => model.closeChatInputPanels()}>
        {messages.map((message, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: messages are only added, and two may be alike
          <li key={place}>{message}</li>
        ))}
      </ul>
      <ChatInputBar conversationId="gallery" model={model} send={send} />
    </Page>
  );
}

export const widgets = ['ChatInputBar'];
