/*
 * Holds what the page of one chat knows: the conversation, the group if there is one, the title,
 * whether writing is closed, and why the page must close. onStart starts the message list and the
 * voice queue, then connects to the chat service, registers a listener and loads the facts. Later
 * events either bring the new value themselves or make loadFacts run again. The page learns of
 * changes through notify.
 */
import { LoadOrder } from '#/data/LoadOrder';
import type { ChatClient, ChatListener } from '#/platform/chat/chatClient';
import { chatCode, kindOfChatCode } from '#/platform/chat/chatCodes';
import type { ChatConversation, ChatGroup, OutgoingContent } from '#/platform/chat/chatTypes';
import { ImService } from '#/services/imService';
import { getService } from '#/services/locator';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { kindOfConversationId, stripConversationPrefix } from '../shared/conversationIds';
import { nameOfConversation } from '../shared/nameOfConversation';
import { ChatMessageListModel } from './ChatMessageListModel';
import { VoiceQueue } from './VoiceQueue';

/** The other side of a chat, and whether the user can still write. */
export class ChatRoomViewModel extends BaseViewModel {
  readonly isGroup: boolean;
  readonly list: ChatMessageListModel;
  readonly voices: VoiceQueue;
  group: ChatGroup | undefined;
  /** Set when the page must close: the user was removed, or the group is gone. */
  closedReason = '';
  private conversation: ChatConversation | undefined;
  /** From the last event. Loaded facts may be older, or come from the cache. */
  private isMuted: boolean | undefined;
  /**
   * Each run of loadFacts registers here, so a slow group answer can't replace that of a later
   * run.
   */
  private readonly loads = this.track(new LoadOrder());

  constructor(
    readonly conversationId: string,
    private readonly givenName: string,
    firstMessages?: OutgoingContent[],
  ) {
    super();
    this.isGroup = kindOfConversationId(conversationId) === 'groupChat';
    this.list = this.track(new ChatMessageListModel(conversationId, firstMessages));
    // Needs the list, since it looks there for the next voice message and for the user's own id.
    this.voices = this.track(new VoiceQueue(this.list));
  }

  override onStart(): void {
    this.list.onStart();
    this.voices.onStart();
    void this.follow();
  }

  get name(): string {
    const { conversation, group, givenName } = this;
    // The || also passes over empty names, which ?? would return.
    return group?.name || (conversation && nameOfConversation(conversation)) || givenName;
  }

  get memberCount(): number {
    return this.group?.memberCount ?? 0;
  }

  /** The chat of an ended party is read-only. */
  get isDismissed(): boolean {
    // The ?? lets a false from an event win too: with isMuted false, a group loaded with
    // isAllMuted true still counts as open.
    return this.isMuted ?? this.group?.isAllMuted ?? false;
  }

  private async follow(): Promise<void> {
    try {
      const client = await getService(ImService).openChat();
      // Listening begins before the first load, so a change during that load isn't missed.
      this.track(client.addListener(this.listenTo(client)));
      await this.loadFacts(client);
    } catch (error) {
      // The message list shows the failure.
      console.debug('the chat service has refused:', error);
    }
  }

  private readonly loadFacts = async (client: ChatClient): Promise<void> => {
    const isNewest = this.loads.begin();
    const { data: conversation } = await client.getConversation(this.conversationId);
    // Without data, the conversation known so far stays.
    if (conversation) this.conversation = conversation;
    if (this.isGroup) {
      const { code, data: group } = await client.getGroup(this.groupId);
      // An event has changed the group meanwhile.
      if (!isNewest()) return;
      // A failed request keeps the last known group. Only a refusal with a code other than
      // notStored closes the page.
      if (group) this.group = group;
      else if (kindOfChatCode(code) === 'refused' && code !== chatCode.notStored)
        this.closedReason = '群聊已不存在，或你已不在群里';
    }
    this.notify();
  };

  private get groupId(): string {
    // For 'group_g1' this is 'g1', the form in which events name a group.
    return stripConversationPrefix(this.conversationId);
  }

  private listenTo(client: ChatClient): ChatListener {
    const refresh = (groupId: string) => {
      if (this.isGroup && groupId === this.groupId) void this.loadFacts(client);
    };
    const leave = (groupId: string, closedReason: string) => {
      if (!this.isGroup || groupId !== this.groupId) return;
      this.closedReason = closedReason;
      this.notify();
    };
    return {
      conversationsChanged: (conversations) => {
        const changed = conversations.find(({ id }) => id === this.conversationId);
        if (!changed) return;
        this.conversation = changed;
        this.notify();
      },
      listsOutdated: () => {
        // The remembered event may be outdated itself, so the loaded isAllMuted counts again.
        // Until the new answer comes, that is the value of the group loaded before.
        this.isMuted = undefined;
        void this.loadFacts(client);
      },
      groupMuted: (groupId, isMuted) => {
        if (!this.isGroup || groupId !== this.groupId) return;
        this.isMuted = isMuted;
        this.notify();
      },
      membersEntered: refresh,
      memberExited: (groupId, member, operator) => {
        // The user's own exit closes the page only if the event names an operator.
        if (member.userId !== client.userId) refresh(groupId);
        else if (operator) leave(groupId, '你已被移出群聊');
      },
      groupGone: (groupId) => leave(groupId, '群聊已不存在'),
    };
  }
}
