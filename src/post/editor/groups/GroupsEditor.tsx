/*
 * Lists the groups of the campaign, each with its basic rows, and adds the sign-up rows in the
 * professional template. It reads the state through `useViewModel` and passes the same `model`
 * down, so that the rows and the actions work on one state. Adding, renaming and removing go
 * through the group actions, which may ask or refuse before the model changes.
 */
import { Pencil, Plus, Trash2 } from 'lucide-react';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { PillButton } from '#/widgets/controls/PillButton';
import { toChineseNumeral } from '#/widgets/format/numbers';
import { useViewModel } from '#/widgets/viewModel/hooks';
import type { EditorViewModel } from '../EditorViewModel';
import { BasicRows } from './BasicRows';
import { addGroup, removeGroup, renameGroup } from './groupActions';
import styles from './groups.module.css';
import { SignUpRows } from './SignUpRows';

/** The sign-up groups with their places, prices and rules. */
export function GroupsEditor({ model }: { model: EditorViewModel }) {
  const { groups, templateKind } = useViewModel(model).state;
  // A lone group has no heading, so it can be neither renamed nor deleted. With two or more, the
  // first still has no delete button, which keeps the list from becoming empty.
  const hasNames = groups.length > 1;
  return (
    <div className={styles.groups}>
      {groups.map((group, index) => {
        // The fallback name follows the position and isn't stored: when the second group is
        // deleted, an unnamed third one becomes the second.
        const name = group.name || `第${toChineseNumeral(index + 1)}组`;
        return (
          <section key={group.id} className={styles.group} aria-label={name}>
            {hasNames && (
              <header className={styles.heading}>
                <button
                  type="button"
                  aria-label={`修改分组名称：${name}`}
                  onClick={() => renameGroup(model, group)}
                >
                  <span>{name}</span>
                  <Pencil size={16} aria-hidden />
                </button>
                {index > 0 && (
                  <IconLabelButton
                    icon={<Trash2 size={20} aria-hidden />}
                    name={`删除${name}`}
                    onClick={() => removeGroup(model, group)}
                  />
                )}
              </header>
            )}
            <BasicRows model={model} group={group} />
            {templateKind === 'professional' && <SignUpRows model={model} group={group} />}
          </section>
        );
      })}
      <PillButton tone="plain" className={styles.add} onClick={() => addGroup(model)}>
        <Plus size={20} strokeWidth={2.5} aria-hidden />
        新增分组
      </PillButton>
    </div>
  );
}
