/*
 * Turns a group event into the Chinese line shown for it. The names of the affected members are
 * joined once, then the event type picks the sentence, and a type without a case of its own gets a
 * general notice.
 */
import type { ChatSender, GroupTips } from '#/platform/chat/chatTypes';

/**
 * An empty nickname also gives way to the ID.
 */
const nameOf = ({ nickname, userId }: ChatSender): string => nickname || userId;

/** The text for an event in a group. Empty for events that aren't shown. */
export function describeGroupTips({ type, members, operator }: GroupTips): string {
  const names = members.map(nameOf).join(', ');
  switch (type) {
    case 'join':
      return `${names}加入群聊`;
    case 'quit':
      return `${operator ? nameOf(operator) : names}退出群组`;
    case 'kicked':
      return `${names}被踢出群组`;
    case 'adminSet':
      return `${names}被添加为管理员`;
    case 'adminCancelled':
      return `${names}被取消管理员身份`;
    case 'groupChanged':
      return '群资料变更';
    case 'invite':
    case 'memberChanged':
      return '';
    default:
      return '群消息通知';
  }
}
