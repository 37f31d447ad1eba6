/*
 * Defines the routes of the chat pages and the functions that open them. A chat's ID and name
 * travel in the location, while messages to send go along as the route's extra value.
 * `openChatWithConversationId` checks the ID and then hands over to `openChatRoom`, which decides
 * whether to stay, replace or push.
 */
import { navigation } from '#/navigation/navigator';
import { openRoute } from '#/navigation/openRoute';
import { requireExtra, requireTexts } from '#/navigation/routeArgs';
import {
  buildRouteLocation,
  type FullScreenRouteDef,
  type PageRouteDef,
} from '#/navigation/routeDef';
import type { OutgoingContent } from '#/platform/chat/chatTypes';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { showTextToast } from '#/widgets/toast/toasts';
import { stripConversationPrefix, toImConversationId } from './shared/conversationIds';

export { toC2cConversationId, toGroupConversationId } from './shared/conversationIds';

/** The messages on the main page. */
export const messageTab = { page: () => import('./conversations/MessageTabPage') };

export interface ChatRoomArgs {
  convID: string;
  convName: string;
  /** Sent as soon as the chat is open. */
  messages?: OutgoingContent[] | undefined;
}

export const chatRoomRoute: PageRouteDef<ChatRoomArgs> = {
  prefix: '/',
  name: 'chat_room',
  // The dynamic import loads the page's code only when it is needed.
  page: () => import('./room/ChatRoomPage'),
  readArgs: ({ query, extra }) => {
    const { convID, convName } = requireTexts(query, 'convID', 'convName');
    const messages = extra as ChatRoomArgs['messages'];
    // The ID is converted here, so the page works with the service's form whichever form the
    // location had.
    return { convID: toImConversationId(convID), convName, messages };
  },
};

export const buildChatRoomLocation = ({ convID, convName }: ChatRoomArgs) =>
  buildRouteLocation(chatRoomRoute, { convID, convName });

/** Replaces the chat page in front, unless it shows the same chat. */
export async function openChatRoom(args: ChatRoomArgs): Promise<void> {
  const pages = navigation.getPages();
  const front = pages.at(-1);
  const isChatInFront = front?.route === chatRoomRoute;
  // The open page holds the converted ID from `readArgs`, so the new one must be converted before
  // the two are compared. Otherwise the same chat could count as another one.
  if (isChatInFront && (front.args as ChatRoomArgs).convID === toImConversationId(args.convID)) {
    return;
  }
  const location = buildChatRoomLocation(args);
  // Replacing keeps chats from piling up in the history. A chat that is the only page stays, and
  // the new one goes on top of it.
  if (isChatInFront && pages.length > 1) await navigation.replaceLocation(location, args.messages);
  else await navigation.pushLocation(location, args.messages);
}

export async function openChatWithConversationId(convID: string, convName: string) {
  if (!convID) {
    await showConfirmDialog('跳转出错', { message: '对不起，您要找的聊天对象不存在，请尝试刷新' });
    return;
  }
  // Undefined without a loaded profile; then nothing matches and the chat opens. The prefix is
  // stripped because the profile holds the bare ID.
  const ownImId = getService(UserProfileStore).getCurrentUserProfile()?.imId;
  if (stripConversationPrefix(convID) === ownImId) return showTextToast('这是你自己哦~');
  await openChatRoom({ convID, convName });
}

export interface GroupSettingsArgs {
  conversationId: string;
  title: string;
}

export const groupSettingsRoute: FullScreenRouteDef<GroupSettingsArgs> = {
  prefix: '',
  name: '/chat/group-settings',
  translucent: true,
  motion: 'page',
  page: () => import('./groups/GroupSettingsPage'),
  readArgs: requireExtra,
};

/** A result above 0 also closes the chat. */
export const openGroupSettings = (args: GroupSettingsArgs) =>
  openRoute<number>(groupSettingsRoute, {}, args);
