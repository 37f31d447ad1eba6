/*
 * Offers three buttons that pick or capture media and hand them to the given `send`. The work
 * itself is done by the functions in `sendChatMedia`.
 */
import { Camera, Image, type LucideIcon, Video } from 'lucide-react';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import type { SendMessage } from '../sendMessage';
import styles from './morePanel.module.css';
import {
  captureAndSendChatMedia,
  pickAndSendChatImages,
  pickAndSendChatVideos,
} from './sendChatMedia';

/**
 * `ChatInputBar` passes this to the keyboard bar, so it has to change together with the panel's
 * layout.
 */
export const morePanelHeight = 124;

/**
 * Each entry holds label, icon and action. The order is that of the buttons, and labels must be
 * unique because they serve as keys.
 */
const actions: readonly [string, LucideIcon, (send: SendMessage) => Promise<void>][] = [
  ['照片', Image, pickAndSendChatImages],
  ['拍摄', Camera, captureAndSendChatMedia],
  ['视频', Video, pickAndSendChatVideos],
];

/** Buttons for pictures and videos. */
export function MorePanel({ send }: { send: SendMessage }) {
  return (
    <div className={styles.panel}>
      {actions.map(([label, Icon, pickAndSend]) => (
        <IconLabelButton
          key={label}
          icon={
            <span className={styles.icon}>
              <Icon size={28} strokeWidth={1.8} aria-hidden />
            </span>
          }
          label={label}
          spacing={7}
          onClick={() => pickAndSend(send)}
        />
      ))}
    </div>
  );
}
