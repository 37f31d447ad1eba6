/*
 * Shows a row of buttons for sharing or saving a picture and passes the chosen target to
 * `onChoose`, which does the actual work.
 */
import { Aperture, Download, MessageCircle } from 'lucide-react';
import type { WeChatScene } from '#/platform/wechat/weChatRequest';
import { IconLabelButton } from '../controls/IconLabelButton';
import styles from './shareWays.module.css';

export type ShareWay = WeChatScene | 'album';

interface ShareWaysProps {
  saveText: string;
  /**
   * The result is ignored, so an async handler fits but must deal with its own errors.
   */
  onChoose: (way: ShareWay) => unknown;
  isOnInk?: boolean;
}

/** The targets for a picture: a WeChat chat, WeChat moments or the phone's album. */
export function ShareWays({ saveText, onChoose, isOnInk = false }: ShareWaysProps) {
  // `as const` keeps each `way` a literal type; as a plain string it wouldn't fit `ShareWay`.
  const ways = [
    { way: 'chat', name: '微信', Icon: MessageCircle },
    { way: 'timeline', name: '朋友圈', Icon: Aperture },
    { way: 'album', name: saveText, Icon: Download },
  ] as const;
  // React would write false as the text "false" and keep the attribute; undefined removes it.
  return (
    <div className={styles.ways} data-ink={isOnInk || undefined}>
      {ways.map(({ way, name, Icon }) => (
        <IconLabelButton
          key={way}
          className={styles.way}
          icon={
            <span className={styles.icon}>
              <Icon aria-hidden />
            </span>
          }
          label={name}
          onClick={() => onChoose(way)}
        />
      ))}
    </div>
  );
}
