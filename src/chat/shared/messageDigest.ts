import type { MessageContent, MessageKind } from '#/platform/chat/chatTypes';

const digests: Record<Exclude<MessageKind, 'txt'>, string> = {
  custom: '[自定义消息]',
  image: '[图片]',
  audio: '[语音]',
  video: '[视频]',
  file: '[文件]',
  location: '[位置]',
  sticker: '[表情]',
  groupTips: '[群通知]',
  merger: '[合并通知]',
};

/** A message as one line, for lists and notifications. Empty for kinds that only newer apps know. */
export function digestMessage(content: MessageContent): string {
  return content.kind === 'txt' ? content.text : (digests[content.kind] ?? '');
}
