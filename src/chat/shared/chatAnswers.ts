import { AppException, newNetworkError } from '#/data/errors';
import { chatCode } from '#/platform/chat/chatClient';
import type { ChatResult } from '#/platform/chat/chatTypes';

/** Returns the data of a success. Throws otherwise, as a failed call to the backend does. */
export function unwrapChatResult<Data>({ code, description, data }: ChatResult<Data>) {
  if (code === chatCode.success) return data;
  throw code === chatCode.unreachable
    ? newNetworkError(description)
    : new AppException(description);
}
