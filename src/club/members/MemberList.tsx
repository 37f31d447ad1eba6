/*
 * Lists the members of a club, each with a remark that can be tapped at any time and with further
 * buttons while editing. The rows keep no state of their own: they read the editing flag from the
 * view model and hand it every action.
 */
import { PencilLine } from 'lucide-react';
import type { ListMembersOfClubResponse_Item as ClubMember } from '#/proto/gen/peltra/club_member_pb';
import { PillButton } from '#/widgets/controls/PillButton';
import type { RowProps } from '#/widgets/list/ItemList';
import { PagedItemList } from '#/widgets/list/PagedItemList';
import { EmptyStateView } from '#/widgets/stateViews/EmptyStateView';
import { useViewModelValue } from '#/widgets/viewModel/hooks';
import { ClubPeopleSkeleton, ClubPersonRow } from '../shared/people/ClubPersonRow';
import type { ClubMembersViewModel } from './ClubMembersViewModel';
import styles from './members.module.css';

export function MemberList({ model }: { model: ClubMembersViewModel }) {
  return (
    <PagedItemList
      model={model}
      row={MemberRow}
      getKey={getMemberId}
      className={styles.card}
      loading={
        <div className={styles.card}>
          <ClubPeopleSkeleton />
        </div>
      }
      empty={<EmptyStateView title="还没有成员" message="空空如也，记得邀请伙伴加入～" />}
    />
  );
}

/**
 * Identifies the membership, not the person. Remarks are saved under this id, whereas removal goes
 * by the user's id.
 */
const getMemberId = ({ clubMemberId }: ClubMember) => clubMemberId;

function MemberRow({ item, model }: RowProps<ClubMember, ClubMembersViewModel>) {
  const isEditing = useViewModelValue(model, (members) => members.isEditing);
  // Stands after the hook, since hooks mustn't be skipped between renders. A member without a user
  // has nobody to show and gets no row.
  if (!item.user) return null;
  // Yields false outside the editing mode, which React renders as nothing. The second button is
  // left out on the founder's own row, and on another manager's own row it reads as leaving, not
  // removing.
  const actions = isEditing && (
    <>
      <PillButton size="small" tone="plain" onClick={() => model.editRemark(item)}>
        备注
      </PillButton>
      {model.canRemove(item) && (
        <PillButton size="small" tone="plain" onClick={() => model.removeMember(item)}>
          {model.isOwn(item) ? '退出' : '移出'}
        </PillButton>
      )}
    </>
  );
  // An empty remark is shown as the placeholder, because `||` treats the empty string as missing;
  // `??` would leave the button without words.
  return (
    <ClubPersonRow person={item.user} actions={actions}>
      <button type="button" className={styles.remark} onClick={() => model.editRemark(item)}>
        <span>{item.remark || '无备注'}</span>
        <PencilLine size={14} aria-label="修改备注" />
      </button>
    </ClubPersonRow>
  );
}
