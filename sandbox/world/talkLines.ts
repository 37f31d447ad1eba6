/*
 * Turns written lines of talk into the senders and contents of chat messages. `readLine` splits
 * off the speaker or recognises an event of a group, and looks up names with the caller's
 * function. `readContent` reads what was said and needs no names, so it also serves talk whose
 * speakers are chosen elsewhere.
 */
import type { GroupTipsType } from '#/platform/chat/chatTypes';
import type { StoredChatMessage, StoredContent } from './chats.ts';

/** Returns the id of a person by their name in a talk. */
export type FindPerson = (name: string) => string;

const tipsByDeed: Record<string, GroupTipsType> = {
  加入: 'join',
  邀请: 'invite',
  退出: 'quit',
  移出: 'kicked',
  设为管理员: 'adminSet',
  取消管理员: 'adminCancelled',
  修改群资料: 'groupChanged',
  修改成员资料: 'memberChanged',
};

/** Reads "甲：你好", "甲：[图片 cover/ridge-1-day]", or an event of a group: "甲 移出 乙". */
export function readLine(
  line: string,
  find: FindPerson,
): Pick<StoredChatMessage, 'senderId' | 'content'> {
  // A speaker's name has no space, so events don't match. The first "：" ends the name, and later
  // ones belong to the text.
  const [, speaker, text = ''] = /^([^： ]+)：(.+)$/.exec(line) ?? [];
  if (speaker) return { senderId: find(speaker), content: readContent(text) };
  const [actor = '', deed = '', other] = line.split(' ');
  const type = tipsByDeed[deed];
  if (!type) throw new Error(`Nobody says or does this: ${line}`);
  const senderId = find(actor);
  // In "甲 移出 乙", 乙 is the member and 甲 the operator. In "甲 加入", 甲 is the member and there is no
  // operator.
  const content: StoredContent = other
    ? { kind: 'groupTips', type, memberIds: [find(other)], operatorId: senderId }
    : { kind: 'groupTips', type, memberIds: [senderId] };
  return { senderId, content };
}

const sizes: Record<string, [width: number, height: number]> = {
  cover: [800, 600],
  landscape: [800, 500],
  splash: [750, 1334],
  panorama: [1800, 400],
  scroll: [300, 1500],
  face: [200, 200],
};

const clips: Record<string, number> = { short: 3, middle: 8, long: 23 };

const otherKinds = { 文件: 'file', 位置: 'location', 表情: 'sticker', 聊天记录: 'merger' } as const;

export function readContent(text: string): StoredContent {
  // Text that isn't wholly in brackets leaves `kind` empty and ends up as plain text.
  const [, kind = '', detail = ''] = /^\[(\S+?)(?: (.+))?\]$/.exec(text) ?? [];
  switch (kind) {
    case '图片': {
      // The first folder decides the size: `cover/ridge-1-day` is 800 by 600. An unknown folder
      // gives 0 by 0.
      const [width, height] = sizes[detail.split('/')[0] ?? ''] ?? [0, 0];
      return { kind: 'image', url: `/pictures/${detail}.webp`, width, height };
    }
    case '语音':
      return { kind: 'audio', url: `/im/clips/voice-${detail}.mp4`, seconds: clips[detail] ?? 0 };
    case '视频': {
      const snapshotUrl = '/pictures/landscape/lakeRide-clip-sunset.webp';
      const size = { width: 480, height: 320 };
      return { kind: 'video', url: '/im/clips/walk.mp4', snapshotUrl, seconds: 6, ...size };
    }
    case '卡片': {
      const [title = '', description = '', picture] = detail.split('|');
      return {
        kind: 'custom',
        card: { image: `/pictures/${picture}.webp`, title, description },
      };
    }
    default:
      // Brackets with an unknown word stay in the text as written. A backslash followed by "n"
      // becomes a line break.
      return kind in otherKinds
        ? { kind: otherKinds[kind as keyof typeof otherKinds] }
        : { kind: 'txt', text: text.replaceAll('\\n', '\n') };
  }
}
