/*
 * Shows a group's name as a button that renames it.
 */
import { PencilLine } from 'lucide-react';
import { useViewModelValue } from '#/widgets/viewModel/hooks';
import styles from './groups.module.css';
import type { MemberGroupsViewModel } from './MemberGroupsViewModel';

interface GroupTitleProps {
  groups: MemberGroupsViewModel;
  groupId: string;
}

/** The current name of a group. A tap edits it. */
export function GroupTitle({ groups, groupId }: GroupTitleProps) {
  // Looks the name up by id in the groups' model and not in a prop, so a title shown elsewhere,
  // such as in a sheet, follows a rename too. An unknown id gives the fallback text.
  const name = useViewModelValue(groups, ({ findName }) => findName(groupId));
  return (
    <button type="button" className={styles.title} onClick={() => groups.renameGroup(groupId)}>
      <span>{name ?? '未知的组名'}</span>
      <PencilLine size={14} aria-label="修改分组名" />
    </button>
  );
}
