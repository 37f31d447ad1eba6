/*
 * Runs the real chat room page on an in-memory conversation of 10,000 messages. While the module
 * loads, it opens the key-value boxes, builds the messages and registers the sample chat, so all
 * of this is done before the page component first renders. Later messages are pushed into the same
 * chat object through a function placed on window.
 */
import ChatRoomPage from '#/chat/room/ChatRoomPage';
import { buildMessage, friend, me, registerSampleChat, SampleChat } from '#/chat/room/samples';
import { appKeyValueCache, userKeyValueCache } from '#/data/stores/keyValueCache';
import type { ChatMessage, MessageContent } from '#/platform/chat/chatTypes';
import { pictures } from './samples';
import './sandboxSession';

export const widgets = ['ChatRoomPage'];

appKeyValueCache.openKeyValueBox('gallery app');
userKeyValueCache.openKeyValueBox('gallery');

const conversationId = 'group_gallery';
const length = 10_000;
const words = [
  '好的👌',
  '七点，地铁口见',
  '带上雨衣，山上说下就下☔️',
  '有人拼车吗？我这里还能坐两位，从城西出发，下山以后一起吃面🍜',
];
const tips = { type: 'join' as const, members: [friend, { ...me, nickname: '老周' }] };

/**
 * These take the first places, which are the newest messages. The optional isOwn and status are
 * split off in buildConversation, and what remains is used as the content.
 */
const kinds: (MessageContent & { isOwn?: boolean; status?: ChatMessage['status'] })[] = [
  { kind: 'groupTips', tips },
  { kind: 'image', url: pictures.wide, width: 1200, height: 800 },
  { kind: 'image', url: pictures.tall, width: 600, height: 1300, isOwn: true },
  { kind: 'video', url: 'x', snapshotUrl: pictures.wide, seconds: 75, width: 640, height: 360 },
  { kind: 'audio', url: 'x', seconds: 3 },
  { kind: 'audio', url: 'x', seconds: 42, isOwn: true },
  {
    kind: 'custom',
    card: {
      image: pictures.wide,
      title: '周六西湖群山环线',
      description: '全程18公里，走完一起吃面',
    },
  },
  { kind: 'location' },
  { kind: 'txt', text: '这条还在路上', isOwn: true, status: 'sending' },
  { kind: 'txt', text: '这条没有发出去', isOwn: true, status: 'failed' },
];

function buildConversation(): ChatMessage[] {
  const now = Date.now();
  // The place counts back from the newest message: place 0 gets order 10000 and place 9999 gets
  // order 1.
  return Array.from({ length }, (_, place) => {
    // The defaults also fill gaps in the special entries: the wide image at place 1 sets no isOwn
    // and becomes an own message, because 1 % 3 is 1. Past the end of kinds the empty object
    // leaves special without a kind.
    const {
      isOwn = place % 3 === 1,
      status = 'delivered' as const,
      ...special
    } = kinds[place] ?? {};
    const text = words[place % words.length] as string;
    // Place 10, the first without a special entry, gets the text "9990" followed by words[2],
    // since 10 % 4 is 2.
    const content =
      'kind' in special ? special : { kind: 'txt' as const, text: `${length - place} ${text}` };
    // Times go back 100 seconds per place, and every seventh place another 300: place 6 is 600
    // seconds old, place 7 is 1000.
    return buildMessage({
      id: `${place}`,
      conversationId,
      sender: isOwn ? { ...me, faceUrl: pictures.face } : { ...friend, faceUrl: pictures.face },
      order: length - place,
      time: now - place * 100_000 - (place % 7 === 0 ? 300_000 : 0),
      status,
      content,
    });
  });
}

const group = {
  id: 'gallery',
  name: '周六西湖群山环线讨论组，走完一起吃面',
  ownerUserId: friend.userId,
  memberCount: 12,
  isAllMuted: false,
  extendAttr: '',
};

/** A very long conversation that ends with every kind of message. */
export default function ChatRoomExample() {
  return <ChatRoomPage args={{ convID: conversationId, convName: group.name }} />;
}

/**
 * Built once per module load. The callback returns this same instance every time, so messages
 * heard later stay in it when the page is mounted again.
 */
const chat = new SampleChat(buildConversation(), group);
registerSampleChat(() => chat);

/**
 * Starts at the highest order in the built conversation, so the first heard message gets 10001 and
 * each later one is higher still.
 */
let heard = length;

/** Simulates a received message. Called from the console and by journeys. */
function hearMessage(text: string): void {
  const order = ++heard;
  const content = { kind: 'txt' as const, text };
  chat.tell(
    buildMessage({ id: `heard ${order}`, conversationId, order, time: Date.now(), content }),
  );
}
Object.assign(window, { hearMessage });
