/*
 * Keeps a paged list of conversations in step with the chat client. Pages arrive through fetchPage
 * and pushed changes through the listener, and both are published by setViewStateSuccess, which
 * lays the collected changes over the items first. The listener is attached during a fetch, so no
 * change is followed before the first one. Two caches next to the list hold the people and group
 * pictures that the rows ask for.
 */
import { wrapAsViewState } from '#/data/viewState';
import type { ChatClient, ChatListener } from '#/platform/chat/chatClient';
import type { ChatConversation } from '#/platform/chat/chatTypes';
import { ImService } from '#/services/imService';
import { getService } from '#/services/locator';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { AnswerCache } from '#/widgets/viewModel/AnswerCache';
import {
  CursorPagedViewModel,
  type FetchedPage,
  type PagedItems,
} from '#/widgets/viewModel/CursorPagedViewModel';
import { unwrapChatResult } from '../shared/chatAnswers';
import { loadImUserProfile } from '../shared/imUserProfile';
import { mergeConversations } from './mergeConversations';

const facesOfGroup = 4;

export class ConversationListModel extends CursorPagedViewModel<ChatConversation> {
  /** The rows show a time for today and a date for other days. */
  today = new Date();
  readonly people = new AnswerCache(loadImUserProfile);
  readonly groupFaces = new AnswerCache(loadGroupFaces);

  /** Applied to every loaded page: a request may have started before the change. */
  private readonly changes = new Map<string, ChatConversation | undefined>();
  /**
   * The client that already has the listener.
   */
  private client: ChatClient | undefined;

  /** `onDeleted` runs when conversations disappear. If a group has removed the user, a new notice tells why. */
  constructor(private readonly onDeleted: () => unknown = () => {}) {
    super();
  }

  /** Updates the rows if midnight has passed while the app was hidden. */
  readonly showToday = () => {
    const now = new Date();
    if (now.toDateString() === this.today.toDateString()) return;
    this.today = now;
    this.notify();
  };

  /**
   * Doesn't touch the list itself: the row goes when the listener receives conversationsDeleted.
   */
  readonly confirmDeletion = async (id: string): Promise<void> => {
    if ((await showConfirmDialog('确认删除该会话吗？')) === 'left') return;
    await awaitViewStateWithToast(wrapAsViewState(deleteConversation(id)));
  };

  /**
   * The list passed in may already be merged, since follow hands the current data back, so merging
   * the same changes again must give the same result. The last argument tells whether more pages
   * follow.
   */
  override setViewStateSuccess(list: PagedItems<ChatConversation>): void {
    const items = mergeConversations(list.items, this.changes, list.nextCursor !== '');
    super.setViewStateSuccess({ ...list, items });
  }

  protected async fetchPage(cursor: string): Promise<FetchedPage<ChatConversation>> {
    const client = await getService(ImService).openChat();
    // A client seen before gets no second listener, which would handle each change twice.
    // Attaching comes before the request, so a change during the request is recorded too.
    if (client !== this.client) this.track(client.addListener(this.listener));
    this.client = client;
    // An empty cursor means the first page, which the client knows as '0'. In the other direction,
    // a finished answer becomes an empty cursor, which marks the end of the list.
    const page = unwrapChatResult(await client.listConversations(cursor || '0'));
    if (!page) return { items: [], nextCursor: '' };
    return { items: page.conversations, nextCursor: page.finished ? '' : page.nextSeq };
  }

  private readonly listener: ChatListener = {
    conversationsChanged: (conversations) =>
      this.follow(conversations.map((conversation) => [conversation.id, conversation])),
    // An undefined value marks the id as deleted. If the conversation changes later, the new entry
    // replaces the mark.
    conversationsDeleted: (ids) => {
      this.follow(ids.map((id) => [id, undefined]));
      this.onDeleted();
    },
    // The recorded changes are older than the lists about to load and would override them, so they
    // are cleared first.
    listsOutdated: () => {
      this.changes.clear();
      void this.refresh();
    },
  };

  /**
   * The last change for an id wins. Before the first page there is no data to update, so the
   * changes wait in the map until a page is published.
   */
  private follow(changes: [id: string, conversation: ChatConversation | undefined][]): void {
    for (const [id, conversation] of changes) this.changes.set(id, conversation);
    const { data } = this.viewState;
    if (data) this.setViewStateSuccess(data);
  }
}

/** The next message brings the conversation back. */
async function deleteConversation(id: string): Promise<void> {
  const client = await getService(ImService).openChat();
  unwrapChatResult(await client.deleteConversation(id));
}

/** An empty answer isn't cached. */
async function loadGroupFaces(groupId: string): Promise<string[]> {
  const client = await getService(ImService).openChat();
  const members = unwrapChatResult(await client.listGroupMembers(groupId, facesOfGroup));
  if (!members?.length) throw new Error('a group without members');
  return members.map(({ faceUrl }) => faceUrl);
}
