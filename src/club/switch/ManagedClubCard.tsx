/*
 * Draws one club with its avatar, name, role and signature, plus the control that chooses it. The
 * card looks up the current club itself, and this together with pickMode decides which controls
 * appear. What choosing does is left to the parent. A skeleton with the same styles fills the
 * place while clubs load.
 */
import { ArrowLeftRight, ChevronRight } from 'lucide-react';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import type { StuffClub } from '#/proto/gen/peltra/club_stuff_pb';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { PillButton } from '#/widgets/controls/PillButton';
import { AppImage } from '#/widgets/image/AppImage';
import { Avatar } from '#/widgets/people/Avatar';
import { SkeletonText } from '#/widgets/stateViews/Skeleton';
import { useValue } from '#/widgets/viewModel/hooks';
import { openClubHomePage } from '../routes';
import styles from './managedClubs.module.css';

/**
 * A role without an entry gives undefined, and the card then leaves out the label.
 */
const roleNames: Partial<Record<ClubStuffRole, string>> = {
  [ClubStuffRole.BOSS]: '我创建的',
  [ClubStuffRole.MANAGER]: '我管理的',
};

interface ManagedClubCardProps {
  club: StuffClub;
  /**
   * When true, the avatar no longer opens the club's home page, and the current club can be chosen
   * too.
   */
  pickMode: boolean;
  onChoose: () => Promise<void>;
}

export function ManagedClubCard({ club, pickMode, onChoose }: ManagedClubCardProps) {
  const { clubId, name, avatarUrl, sign, role } = club;
  // Compared by id, not by object. Without a current club no card counts as current, so each
  // offers the switch.
  const isCurrent = useValue(getService(UserStateService).currentClub)?.clubId === clubId;
  const roleName = roleNames[role];
  const avatar = <Avatar url={avatarUrl} size={48} />;

  // A club that isn't current has the switch button in both modes. The current one has a plain
  // label normally and an arrow button in pick mode.
  return (
    <li className={styles.card} data-pick={pickMode}>
      {pickMode ? (
        avatar
      ) : (
        <IconLabelButton
          icon={avatar}
          name={`${name}的主页`}
          onClick={() => openClubHomePage(clubId)}
        />
      )}
      <div className={styles.texts}>
        <div className={styles.heading}>
          <h2 className={styles.name}>{name}</h2>
          {roleName && <span className={styles.role}>{roleName}</span>}
        </div>
        <p className={styles.sign}>{sign || '还没有俱乐部签名～'}</p>
      </div>
      {!isCurrent && (
        <PillButton className={styles.switch} size="small" onClick={onChoose}>
          <ArrowLeftRight size={16} aria-hidden />
          切换
        </PillButton>
      )}
      {isCurrent && !pickMode && <span className={styles.current}>管理中</span>}
      {isCurrent && pickMode && (
        <IconLabelButton
          className={styles.pick}
          icon={<ChevronRight size={16} aria-hidden />}
          name={name}
          onClick={onChoose}
        />
      )}
    </li>
  );
}

/**
 * The circle has the avatar's 48 pixels, so the texts keep their place when the real card arrives.
 * It is a div because it is shown outside the ul.
 */
export function ManagedClubSkeleton() {
  return (
    <div className={styles.card}>
      <AppImage src={undefined} width={48} height={48} radius="circle" />
      <div className={styles.texts}>
        <div className={styles.name}>
          <SkeletonText width={120} />
        </div>
        <div className={styles.sign}>
          <SkeletonText width={160} />
        </div>
      </div>
    </div>
  );
}
