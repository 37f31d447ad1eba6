/*
 * Draws the member list of a group from the view state of a `GroupSettingsViewModel`, with a
 * skeleton while it loads and a retry after a failure. The same card serves as a section with a
 * tappable heading or as the body of a full member page, depending on `onOpen`. Each row links to
 * a profile, and the group's owner can also remove others from there. Removal and loading more go
 * back to the model, whose new view state redraws the list.
 */
import { ChevronDown, ChevronRight, Settings2 } from 'lucide-react';
import { openProfilePage } from '#/profile/routes';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { AppImage } from '#/widgets/image/AppImage';
import { Avatar } from '#/widgets/people/Avatar';
import { showAppBottomSheet } from '#/widgets/sheet/bottomSheet';
import { Skeleton, SkeletonText } from '#/widgets/stateViews/Skeleton';
import { ViewStateView } from '#/widgets/viewModel/ViewModelHost';
import type { GroupMember, GroupSettings, GroupSettingsViewModel } from './GroupSettingsViewModel';
import styles from './groups.module.css';

/**
 * Without `onOpen` the heading is plain text, which suits a page that already shows the members.
 */
interface GroupMembersCardProps {
  model: GroupSettingsViewModel;
  /** Opens the page with all members. */
  onOpen?: () => unknown;
}

export function GroupMembersCard({ model, onOpen }: GroupMembersCardProps) {
  // `showAllMembers` and `removeMember` are arrow functions held in fields of the model, so they
  // keep their `this` when taken out of it like this.
  const { viewState, reloadViewState, showAllMembers, removeMember } = model;
  const [showAll] = useBusyAction(showAllMembers);
  // A row's key falls back to `imId` because `attendeeId` is empty when the server sent no
  // attendee. The button for all members shows only while `nextCursor` is not empty, so it
  // disappears after the last page and comes back as a retry if loading stopped halfway.
  return (
    <ViewStateView
      viewState={viewState}
      onRetry={reloadViewState}
      loading={<GroupMembersSkeleton />}
    >
      {(group) => (
        <section className={styles.card}>
          {onOpen ? (
            <button type="button" className={styles.heading} onClick={onOpen}>
              群聊成员
              <ChevronRight size={16} aria-hidden />
            </button>
          ) : (
            <h2 className={styles.heading}>群聊成员</h2>
          )}
          <ul>
            {group.members.map((member) => (
              <MemberRow
                key={member.attendeeId || member.imId}
                member={member}
                group={group}
                onRemove={removeMember}
              />
            ))}
          </ul>
          {group.nextCursor && (
            <button type="button" className={styles.all} onClick={showAll}>
              全部成员
              <ChevronDown size={12} aria-hidden />
            </button>
          )}
        </section>
      )}
    </ViewStateView>
  );
}

interface MemberRowProps {
  member: GroupMember;
  group: GroupSettings;
  onRemove: (member: GroupMember) => Promise<void>;
}

/**
 * The manage button needs three things at once: the user owns the group, the row is not the user's
 * own, and the party has not ended.
 */
function MemberRow({ member, group, onRemove }: MemberRowProps) {
  const { ownImId, ownerImId, isDismissed } = group;
  const { userId, imId, nickname, avatarUrl } = member;
  const name = nickname || '新朋友';
  const isSelf = imId === ownImId;

  async function manage() {
    // The sheet resolves with what `ManageOptions` passes to `answer`. Without a true result
    // nothing is removed.
    const shouldRemove = await showAppBottomSheet<boolean>(<ManageOptions />, { title: '管理' });
    // `onRemove` is the model's `removeMember`, which still asks for confirmation before it calls
    // the server.
    if (shouldRemove) await onRemove(member);
  }

  return (
    <li className={styles.member}>
      <button
        type="button"
        className={styles.face}
        aria-label={`${name}的主页`}
        onClick={() => openProfilePage(userId)}
      >
        <Avatar url={avatarUrl} size={40} />
      </button>
      <span className={styles.name}>{name}</span>
      {isSelf && <span className={styles.self}>(自己)</span>}
      {imId === ownerImId && <span className={styles.owner}>群主</span>}
      {ownImId === ownerImId && !isSelf && !isDismissed && (
        <IconLabelButton
          className={styles.manage}
          icon={<Settings2 size={20} />}
          name={`管理${name}`}
          onClick={manage}
        />
      )}
    </li>
  );
}

/** Its result is true when the member shall be removed. */
function ManageOptions() {
  const answer = useAnswer<boolean>();
  return (
    <button type="button" className={styles.option} onClick={() => answer(true)}>
      将TA移出群聊
    </button>
  );
}

/**
 * Repeats the card's heading and the 40 pixel avatar size, so that the layout hardly shifts when
 * the members arrive.
 */
const GroupMembersSkeleton = () => (
  <section className={styles.card}>
    <h2 className={styles.heading}>群聊成员</h2>
    <Skeleton count={6}>
      <div className={styles.member}>
        <AppImage src={undefined} width={40} height={40} radius="circle" />
        <SkeletonText width={120} />
      </div>
    </Skeleton>
  </section>
);
