import { EllipsisVertical } from 'lucide-react';
import type { ChatConversation } from '#/platform/chat/chatTypes';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';

/** What can be done about the other person of a chat between two. */
export function UserMoreMenuButton({
  conversation: _,
}: {
  conversation: Pick<ChatConversation, 'id'>;
}) {
  return <IconLabelButton icon={<EllipsisVertical size={20} />} name="更多" onClick={() => {}} />;
}
