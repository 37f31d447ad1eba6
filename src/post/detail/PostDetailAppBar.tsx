/*
 * The bar at the top of a campaign's page, with the author as its title and a button for more
 * actions. Both are optional: the bar renders without them and gains each one when its prop
 * arrives.
 */
import { Ellipsis } from 'lucide-react';
import { openClubHomePage } from '#/club/routes';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { AppImage } from '#/widgets/image/AppImage';
import { Avatar } from '#/widgets/people/Avatar';
import styles from './postDetail.module.css';

interface PostDetailAppBarProps {
  author?: UserBaseProfile | undefined;
  /** Opens the menu to share or report. Undefined until the campaign is known. */
  onMore?: () => unknown;
}

export function PostDetailAppBar({ author, onMore }: PostDetailAppBarProps) {
  return (
    <PageAppBar
      className={styles.bar}
      isTitleCentered={false}
      title={author && <Author author={author} />}
      actions={onMore && <IconLabelButton icon={<Ellipsis />} name="分享或举报" onClick={onMore} />}
    />
  );
}

/**
 * A tap opens the home page of the club in the author's profile. Only the first of the icons is
 * shown, fitted into 28 by 16, and none when the list is empty.
 */
function Author({ author: { avatarUrl, nickname, icons, clubId } }: { author: UserBaseProfile }) {
  return (
    <button type="button" className={styles.author} onClick={() => openClubHomePage(clubId)}>
      <Avatar url={avatarUrl} size={28} />
      <span>{nickname}</span>
      {icons[0] && <AppImage src={icons[0]} width={28} height={16} fit="contain" />}
    </button>
  );
}
