import { chatCode } from '#/platform/chat/chatClient';
import type { ChatProof } from '#/platform/chat/chatProtocol';
import type { ChatResult } from '#/platform/chat/chatTypes';
import type { WorldDatabase } from '../world/index.ts';
import { personIdOf } from './sides.ts';

export const kickedOffline: ChatResult = {
  code: chatCode.kickedOffline,
  description: '当前账号已在其他设备登录',
};

const signatureExpired: ChatResult = {
  code: chatCode.signatureExpired,
  description: '聊天登录已过期',
};

/** A signature is valid as long as its session. */
export function findRefusal(
  { sessions, chatDevices }: WorldDatabase,
  { userId, signature, device }: ChatProof,
  isNewDevice = false,
): ChatResult | undefined {
  // Untrusted: other web pages can connect, too.
  const personId = personIdOf(String(userId));
  const session = sessions.find(({ chatSignature }) => chatSignature === signature);
  if (!signature || session?.personId !== personId) return signatureExpired;
  const current = chatDevices.get(personId)?.device ?? device;
  return current === device || isNewDevice ? undefined : kickedOffline;
}
