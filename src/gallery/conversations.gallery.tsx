/*
 * Shows conversation rows for a person, for somebody unknown and for groups of one to four faces.
 * Each row gets a list model whose lookups of people and group faces answer from fixed data, and a
 * conversation assembled from defaults plus the props given.
 */
import { create } from '@bufbuild/protobuf';
import { ConversationListModel } from '#/chat/conversations/ConversationListModel';
import { ConversationRow } from '#/chat/conversations/ConversationRow';
import type { ChatConversation, MessageContent } from '#/platform/chat/chatTypes';
import { GenderOfPeltra, UserBaseProfileSchema } from '#/proto/gen/peltra/person_pb';
import { AnswerCache } from '#/widgets/viewModel/AnswerCache';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { pictures } from './samples';

/**
 * One message stands for every person looked up, whichever id is asked for.
 */
const person = create(UserBaseProfileSchema, { gender: GenderOfPeltra.GENDER_FEMALE });

class SampleConversations extends ConversationListModel {
  override readonly people = new AnswerCache(async () => person);
  /** The id is the number of faces. */
  override readonly groupFaces = new AnswerCache(async (groupId) =>
    Array.from({ length: Number(groupId) }, () => pictures.face),
  );

  /**
   * Replaces the inherited method without calling it, so nothing the base class does on start
   * happens for a sample row.
   */
  override onStart(): void {}
}

/**
 * Returns an object with only lastMessage, to be spread into the props of a Row. A row without it
 * has no last message at all.
 */
function say(content: MessageContent): Pick<ChatConversation, 'lastMessage'> {
  return {
    lastMessage: {
      id: '',
      msgID: '',
      conversationId: '',
      sender: { userId: '', nickname: '', faceUrl: '' },
      time: Date.now(),
      order: 1,
      status: 'delivered',
      content,
    },
  };
}

/**
 * The props are spread over the defaults, so a bare Row is a chat without name, face, message or
 * unread count.
 */
function Row(conversation: Partial<ChatConversation>) {
  const model = usePageViewModel(() => new SampleConversations());
  const item: ChatConversation = {
    id: '',
    kind: 'chat',
    userId: '',
    groupId: '',
    showName: '',
    faceUrl: '',
    unreadCount: 0,
    ...conversation,
  };
  return <ConversationRow item={item} index={0} model={model} />;
}

const longText = '周六早上七点在地铁口集合，记得带上雨衣和热水，山上会冷';

/**
 * For the groups, count sets both the id and the unread number: 1 to 4 give 40, 80, 120 and 160,
 * on both sides of 100.
 */
export const examples = {
  'ConversationRow with a person': (
    <Row
      userId="im-1"
      showName="山里的小满"
      faceUrl={pictures.face}
      unreadCount={3}
      {...say({ kind: 'txt', text: longText })}
    />
  ),
  'ConversationRow with somebody who has neither name nor face, without a past': <Row />,
  'ConversationRow with groups of one, two, three and four': [1, 2, 3, 4].map((count) => (
    <Row
      key={count}
      kind="groupChat"
      groupId={String(count)}
      showName="名字特别特别长的一个活动群 · 在这里说话的人很多"
      unreadCount={count * 40}
      {...say({ kind: 'image', url: '', width: 1, height: 1 })}
    />
  )),
};
