/*
 * Shows a club's staff as a strip of portraits that open the person's profile, and offers a
 * matching skeleton for the time before the staff is loaded. Both use the same classes and the
 * same 66 by 88 portrait, so that replacing one with the other keeps the layout steady.
 */
import { openProfilePage } from '#/profile/routes';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import type { ClubStuff } from '#/proto/gen/peltra/club_stuff_pb';
import personUrl from '#/widgets/assets/avatar_placeholder.svg';
import { AppImage } from '#/widgets/image/AppImage';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import styles from './clubStaffStrip.module.css';

/**
 * Partial because a role may have no name here. Such a person is still shown, without the label on
 * the portrait.
 */
const roleNames: Partial<Record<ClubStuffRole, string>> = {
  [ClubStuffRole.BOSS]: '主理人',
  [ClubStuffRole.COACH]: '教练',
  [ClubStuffRole.MANAGER]: '管理员',
};

/** The organiser, coaches and managers of a club. */
export function ClubStaffStrip({ staff }: { staff: readonly ClubStuff[] }) {
  // No staff means no strip at all, not an empty list with a label.
  if (staff.length === 0) return null;
  // The key joins user and role, so one person listed as both organiser and coach gives two
  // distinct keys. The organiser goes by nickname. Others go by their professional name, or by
  // nickname when that is missing or empty.
  return (
    <ul className={styles.strip} aria-label="团队">
      {staff.map(({ userId, role, nickname, avatarUrl, professionInfo }) => (
        <li key={`${userId}-${role}`}>
          <button type="button" className={styles.person} onClick={() => openProfilePage(userId)}>
            <span className={styles.portrait}>
              <AppImage src={avatarUrl} width={66} height={88} radius={8} placeholder={personUrl} />
              {roleNames[role] && <span className={styles.role}>{roleNames[role]}</span>}
            </span>
            <span className={styles.name}>
              {(role !== ClubStuffRole.BOSS && professionInfo?.name) || nickname}
            </span>
            <span className={styles.label}>{professionInfo?.label}</span>
          </button>
        </li>
      ))}
    </ul>
  );
}

export function StaffSkeleton() {
  // The three strings differ in length just to give each placeholder its own React key.
  return (
    <Skeleton>
      <div className={styles.strip}>
        {['', ' ', '  '].map((key) => (
          <div key={key} className={styles.person}>
            <AppImage src={undefined} width={66} height={88} radius={8} />
            <span className={styles.name}>
              <SkeletonText width={48} />
            </span>
          </div>
        ))}
      </div>
    </Skeleton>
  );
}
