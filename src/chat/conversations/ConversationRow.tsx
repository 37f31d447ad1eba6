/*
 * Draws one conversation as a row that opens its chat on a tap and offers deletion on a swipe. The
 * conversation comes in as a prop, while the current day, the other person and the group pictures
 * are read from the list model through hooks. The row can therefore appear before those answers
 * exist and fill in later.
 */
import { CircleAlert } from 'lucide-react';
import type { ChatConversation } from '#/platform/chat/chatTypes';
import placeholderUrl from '#/widgets/assets/avatar_placeholder.svg';
import { formatConversationTime } from '#/widgets/format/dateTime';
import { AppImage } from '#/widgets/image/AppImage';
import type { RowProps } from '#/widgets/list/ItemList';
import { Avatar } from '#/widgets/people/Avatar';
import { GenderIcon } from '#/widgets/people/GenderIcon';
import { SwipeRow } from '#/widgets/row/SwipeRow';
import { CountBadge } from '#/widgets/text/CountBadge';
import { useAnswerOf } from '#/widgets/viewModel/AnswerCache';
import { useViewModelValue } from '#/widgets/viewModel/hooks';
import { openChatRoom } from '../routes';
import { digestMessage } from '../shared/messageDigest';
import { nameOfConversation } from '../shared/nameOfConversation';
import type { ConversationListModel } from './ConversationListModel';
import styles from './messageTab.module.css';

export function ConversationRow({
  item,
  model,
}: RowProps<ChatConversation, ConversationListModel>) {
  const { id, kind, userId, groupId, showName, faceUrl, unreadCount, lastMessage } = item;
  // Follows the model's day instead of creating a date here, so when showToday moves it past
  // midnight, the row formats its time again.
  const today = useViewModelValue(model, (list) => list.today);
  // Runs for groups too, since a hook can't be called conditionally. The answer is used only for
  // the gender icon of a single person, which is left out until it exists.
  const person = useAnswerOf(model.people, userId);
  const isGroup = kind === 'groupChat';
  // This name is for display and for the label of the delete action. The chat room gets the
  // showName of the conversation instead.
  const name = nameOfConversation(item);
  // Deletion goes through the model, which asks for confirmation first. The last message is
  // optional: without it there is no warning icon, no digest and no time. A message time of 0 is
  // left out as well, since it would otherwise be formatted as a date in 1970.
  return (
    <SwipeRow
      action="删除"
      actionLabel={`删除${name}的聊天`}
      onAction={() => model.confirmDeletion(id)}
    >
      <button
        type="button"
        className={styles.row}
        onClick={() => openChatRoom({ convID: id, convName: showName })}
      >
        {isGroup ? (
          <GroupFaces groupId={groupId} model={model} />
        ) : (
          <Avatar url={faceUrl} size={48} />
        )}
        <span className={styles.text}>
          <span className={styles.line}>
            <span className={styles.name}>{name}</span>
            {isGroup ? (
              <span className={styles.group}>群组</span>
            ) : (
              person && <GenderIcon gender={person.gender} />
            )}
            <span className={styles.count}>
              <CountBadge count={unreadCount} overflow="dots" />
            </span>
          </span>
          <span className={styles.line}>
            {lastMessage?.status === 'failed' && (
              <CircleAlert
                size={16}
                className={styles.refused}
                role="img"
                aria-label="没有发送成功"
              />
            )}
            <span className={styles.content}>
              {lastMessage && digestMessage(lastMessage.content)}
            </span>
            {lastMessage && lastMessage.time > 0 && (
              <time>{formatConversationTime(new Date(lastMessage.time), today)}</time>
            )}
          </span>
        </span>
      </button>
    </SwipeRow>
  );
}

/**
 * Shows the pictures of a few group members, at most the four that the model asks for. While there
 * is no answer the frame stays empty, but it is still rendered and keeps its place in the row.
 */
function GroupFaces({ groupId, model }: { groupId: string; model: ConversationListModel }) {
  const faces = useAnswerOf(model.groupFaces, groupId) ?? [];
  return (
    <span className={styles.faces}>
      {faces.map((url, place) => (
        <AppImage
          // biome-ignore lint/suspicious/noArrayIndexKey: people without a picture share one address
          key={place}
          src={url}
          shownWidth={24}
          placeholder={placeholderUrl}
          className={styles.face}
        />
      ))}
    </span>
  );
}
