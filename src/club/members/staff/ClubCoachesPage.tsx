/*
 * Shows the coaches of a club as a grid of cards and lets the user invite or remove them. The page
 * only supplies texts, the card and the placeholder: `StaffPage` does the layout and the
 * refreshing, and `ClubStaffViewModel`, created here for the coach role, loads and removes. A card
 * opens the coach's profile and gets a remove button in editing mode.
 */
import { X } from 'lucide-react';
import type { PageProps } from '#/navigation/routeDef';
import { openProfilePage } from '#/profile/routes';
import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import type { ClubStuff } from '#/proto/gen/peltra/club_stuff_pb';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { AppImage } from '#/widgets/image/AppImage';
import type { RowProps } from '#/widgets/list/ItemList';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { usePageViewModel, useViewModelValue } from '#/widgets/viewModel/hooks';
import type { ClubNameArgs } from '../../routes';
import { inviteCoach } from '../invitations';
import { ClubStaffViewModel } from './ClubStaffViewModel';
import { StaffPage } from './StaffPage';
import styles from './staff.module.css';

/**
 * Used by both the grid and its placeholder, so the number of placeholders follows the number of
 * columns: 2 * 3 gives 6 cards, which are two full rows.
 */
const columns = 3;
const gap = 16;

export default function ClubCoachesPage({ args }: PageProps<ClubNameArgs>) {
  // The role is fixed when the model is created. It decides which staff are listed, which warning
  // is shown and which role a removal names.
  const model = usePageViewModel(() => new ClubStaffViewModel(args.clubID, ClubStuffRole.COACH));
  return (
    <StaffPage
      model={model}
      title={`教练管理·${args.clubName}`}
      tip="Tips：邀请教练加入，丰富俱乐部信息～"
      action="邀请教练加入"
      onInvite={() => inviteCoach(args)}
      heading="已添加的教练"
      row={CoachCard}
      columns={columns}
      gap={gap}
      className={styles.grid}
      loading={<CoachesSkeleton />}
      empty={<EmptyStateView title="还没有教练" message="快去邀请教练吧~" />}
    />
  );
}

function CoachCard({ item, model }: RowProps<ClubStuff, ClubStaffViewModel>) {
  const isEditing = useViewModelValue(model, (coaches) => coaches.isEditing);
  const { userId, nickname, professionInfo } = item;
  // `||` rather than `??`, so that an empty professional name also gives way to the nickname. The
  // result also names the remove button, which otherwise shows only an icon.
  const name = professionInfo?.name || nickname;
  // The remove button sits beside the profile button, not inside it: HTML allows no nested
  // buttons, and a click to remove would also reach the outer one and open the profile.
  return (
    <article className={styles.coach}>
      <button type="button" onClick={() => openProfilePage(userId)}>
        <AppImage
          className={styles.headshot}
          src={professionInfo?.headshotUrl}
          shownWidth={88}
          radius={8}
        />
        <h3>{name}</h3>
        <p>{professionInfo?.label}</p>
      </button>
      {isEditing && (
        <IconLabelButton
          className={styles.remove}
          icon={<X size={16} strokeWidth={2.5} />}
          name={`移除${name}`}
          onClick={() => model.removeStaff(item)}
        />
      )}
    </article>
  );
}

function CoachesSkeleton() {
  // Repeats the elements and classes of a real card, so the layout hardly moves when the coaches
  // replace it.
  return (
    <Skeleton className={styles.gridSkeleton} count={2 * columns}>
      <div className={styles.coach}>
        <AppImage className={styles.headshot} src={undefined} radius={8} />
        <h3>
          <SkeletonText width="60%" />
        </h3>
        <p>
          <SkeletonText width="90%" />
        </p>
      </div>
    </Skeleton>
  );
}
