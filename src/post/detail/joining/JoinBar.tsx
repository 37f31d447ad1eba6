/*
 * Sets three icon buttons, for the group chat, contact and sharing, beside the join button. It
 * holds no state: taps on the icons go to the page's callbacks, and the detail, the statuses,
 * `onReload` and `onManage` pass through to the join button.
 */
import { MessageCircle, MessagesSquare, Share2 } from 'lucide-react';
import type { ViewState } from '#/data/viewState';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import type { ParticipantStatusBundle, PostDetailData } from '../postDetailData';
import { JoinButton } from './JoinButton';
import styles from './joinBar.module.css';

interface JoinBarProps {
  /**
   * While the page shows just its preview, the list of groups in here is empty.
   */
  detail: PostDetailData;
  /**
   * Passed on in any state, since the join button has its own form for loading and failure.
   */
  joinStatuses: ViewState<ParticipantStatusBundle>;
  onReload: () => unknown;
  onEnterPartyChat: () => unknown;
  onContact: () => unknown;
  onShare: () => unknown;
  /** Opens the organiser's actions; undefined for everybody else. */
  onManage: (() => unknown) | undefined;
}

/** At the bottom of the page, 56 px high without the safe area. */
export function JoinBar({
  detail,
  joinStatuses,
  onReload,
  onEnterPartyChat,
  onContact,
  onShare,
  onManage,
}: JoinBarProps) {
  return (
    <footer className={styles.bar}>
      <IconLabelButton icon={<MessagesSquare />} label="群组" onClick={onEnterPartyChat} />
      <IconLabelButton icon={<MessageCircle />} label="联系" onClick={onContact} />
      <IconLabelButton icon={<Share2 />} label="分享" onClick={onShare} />
      <JoinButton
        detail={detail}
        joinStatuses={joinStatuses}
        onReload={onReload}
        onManage={onManage}
      />
    </footer>
  );
}
