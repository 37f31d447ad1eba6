import { openRoute } from '#/navigation/openRoute';
import { requireExtra, requireTexts } from '#/navigation/routeArgs';
import type { FullScreenRouteDef, PageRouteDef } from '#/navigation/routeDef';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { pageToCome } from '#/widgets/toCome/pageToCome';

/** The messages on the main page. */
export const messageTab = { page: () => import('./MessageTabPage') };

export interface ChatRoomArgs {
  convID: string;
  convName: string;
}

export const chatRoomRoute: PageRouteDef<ChatRoomArgs> = {
  prefix: '/',
  name: 'chat_room',
  ...pageToCome('聊天'),
  readArgs: ({ query }) => requireTexts(query, 'convID', 'convName'),
};

export const openChatRoom = (args: ChatRoomArgs) => openRoute(chatRoomRoute, args);

/** A conversation's id tells its kind. */
export const toC2cConversationId = (imId: string) => withPrefix('c2c_', imId);
export const toGroupConversationId = (chatRoomId: string) => withPrefix('group_', chatRoomId);

function withPrefix(prefix: string, id: string): string {
  return !id || id.startsWith(prefix) ? id : prefix + id;
}

export async function openChatWithConversationId(convID: string, convName: string) {
  if (convID) return openChatRoom({ convID, convName });
  await showConfirmDialog('跳转出错', { message: '对不起，您要找的聊天对象不存在，请尝试刷新' });
}

export interface GroupSettingsArgs {
  conversationId: string;
  title: string;
}

export const groupSettingsRoute: FullScreenRouteDef<GroupSettingsArgs> = {
  prefix: '',
  name: '/chat/group-settings',
  translucent: true,
  ...pageToCome('群聊设置'),
  readArgs: requireExtra,
};

/** A result above 0 closes the chat too. */
export const openGroupSettings = (args: GroupSettingsArgs) =>
  openRoute<number>(groupSettingsRoute, {}, args);
