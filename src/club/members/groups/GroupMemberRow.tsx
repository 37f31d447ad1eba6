/*
 * Draws one member in a club person row, with the groups they belong to, their number of visits
 * and the actions given by the caller.
 */
import type { ReactNode } from 'react';
import type { ListMembersOfClubMemberGroupResponse_Item as GroupMember } from '#/proto/gen/peltra/club_member_pb';
import { ClubPersonRow } from '../../shared/people/ClubPersonRow';
import styles from './groups.module.css';

/** A member with their groups and the number of campaigns they have joined. */
export function GroupMemberRow({ member, actions }: { member: GroupMember; actions: ReactNode }) {
  const { user, groups, participantCount } = member;
  if (!user) return null;
  // Two groups A and B read as 2 groups followed by （A、B）. Without groups the string is empty, so
  // the brackets are left out as well.
  const names = groups.map(({ name }) => name).join('、');
  return (
    <ClubPersonRow person={user} actions={actions}>
      <p className={styles.groups}>
        已加入{groups.length}个组{names && `（${names}）`}
      </p>
      <p className={styles.visits}>来玩过{participantCount}次</p>
    </ClubPersonRow>
  );
}

/**
 * Keyed by the user, since members are told apart by user id within a group.
 */
export const getMemberKey = ({ user }: GroupMember) => user?.id ?? '';
