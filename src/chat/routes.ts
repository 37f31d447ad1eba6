import { openRoute } from '#/navigation/openRoute';
import { pageToCome } from '#/navigation/pageToCome';
import { requireExtra, requireTexts } from '#/navigation/routeArgs';
import type { FullScreenRouteDef, PageRouteDef } from '#/navigation/routeDef';

/** The messages on the main page. */
export const messageTab = { page: () => import('./MessageTabPage') };

export interface ChatRoomArgs {
  convID: string;
  convName: string;
}

export const chatRoomRoute: PageRouteDef<ChatRoomArgs> = {
  prefix: '/',
  name: 'chat_room',
  page: pageToCome,
  readArgs: ({ query }) => requireTexts(query, 'convID', 'convName'),
};

export const openChatRoom = (args: ChatRoomArgs) => openRoute(chatRoomRoute, args);

export interface GroupSettingsArgs {
  conversationId: string;
  title: string;
}

export const groupSettingsRoute: FullScreenRouteDef<GroupSettingsArgs> = {
  prefix: '',
  name: '/chat/group-settings',
  translucent: true,
  page: pageToCome,
  readArgs: requireExtra,
};

/** A result above 0 closes the chat too. */
export const openGroupSettings = (args: GroupSettingsArgs) =>
  openRoute<number>(groupSettingsRoute, {}, args);
