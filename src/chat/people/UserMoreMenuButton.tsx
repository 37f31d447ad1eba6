/*
 * Opens a sheet with the choices to block or to report the other person of a chat. The button owns
 * the model and passes it to the sheet, so both work on one block state. Blocking happens inside
 * the sheet, while a report is only the sheet's answer: the button carries it out once the sheet
 * has closed.
 */
import { Ban, Ellipsis, TriangleAlert, UserRoundCheck } from 'lucide-react';
import type { ReactNode } from 'react';
import type { ChatConversation } from '#/platform/chat/chatTypes';
import { showChatReportSheet } from '#/profile/shared/report/reportSheets';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { pushSheet, Sheet } from '#/widgets/sheet/Sheet';
import { usePageViewModel, useRefreshAfterChange, useViewModel } from '#/widgets/viewModel/hooks';
import { stripConversationPrefix } from '../shared/conversationIds';
import { findChatUser } from '../shared/openProfileOfChatUser';
import styles from './people.module.css';
import { UserMoreMenuModel } from './UserMoreMenuModel';

/** The menu of a chat between two people: block and report. */
export function UserMoreMenuButton({
  conversation,
}: {
  conversation: Pick<ChatConversation, 'id'>;
}) {
  // The id without its prefix is used twice: by the model for blocking, and below to find the
  // person to report.
  const imId = stripConversationPrefix(conversation.id);
  const model = usePageViewModel(() => new UserMoreMenuModel(imId));
  useRefreshAfterChange('person', model.refresh);

  async function openUserMoreMenu() {
    // The first request may have failed.
    void model.refresh();
    // The sheet opens with the last known state and doesn't wait for the refresh. It watches the
    // model, so a newer answer changes the label while it is open.
    const shouldReport = await pushSheet<boolean>(<UserMoreMenu model={model} />);
    // Only a report answers with true. After a block change the answer is empty, and nothing
    // follows.
    if (shouldReport) await findChatUser(imId, ({ id }) => showChatReportSheet(id));
  }

  return (
    <IconLabelButton
      className={styles.more}
      icon={<Ellipsis size={24} />}
      name="更多操作"
      onClick={openUserMoreMenu}
    />
  );
}

/** Its result is true for "report". */
export function UserMoreMenu({ model }: { model: UserMoreMenuModel }) {
  // One answer serves both buttons: without a value it just closes the sheet, with true it also
  // asks for the report.
  const answer = useAnswer<boolean>();
  const { isBlocked, toggleBlock } = useViewModel(model);

  async function changeBlock() {
    // After a failure the sheet stays open, so the user can press again.
    const { state } = await toggleBlock();
    if (state === 'success') answer();
  }

  return (
    <Sheet name="更多操作" background="var(--color-page)">
      <div className={styles.menu}>
        <MenuButton
          icon={isBlocked ? <UserRoundCheck /> : <Ban />}
          label={isBlocked ? '取消拉黑' : '拉黑'}
          onClick={changeBlock}
        />
        <MenuButton icon={<TriangleAlert />} label="举报" onClick={() => answer(true)} />
      </div>
    </Sheet>
  );
}

/**
 * `label` and `onClick` pass through unchanged; only the icon gets a wrapper for its style.
 */
function MenuButton({ icon, ...rest }: { icon: ReactNode; label: string; onClick: () => unknown }) {
  return (
    <IconLabelButton
      className={styles.item}
      icon={<span className={styles.icon}>{icon}</span>}
      {...rest}
    />
  );
}
