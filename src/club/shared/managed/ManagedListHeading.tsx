/*
 * Renders the heading of an editable list and follows its view model, which owns the edit mode;
 * the button only toggles it there.
 */
import { PillButton } from '#/widgets/controls/PillButton';
import { useViewModel } from '#/widgets/viewModel/hooks';
import type { ManagedListViewModel } from './ManagedListViewModel';
import styles from './managedList.module.css';

interface ManagedListHeadingProps<Item> {
  title: string;
  model: ManagedListViewModel<Item>;
}

/** Shows the number of items and a button for the edit mode. */
export function ManagedListHeading<Item>({ title, model }: ManagedListHeadingProps<Item>) {
  const { viewState, isEditing } = useViewModel(model);
  // Before the first answer there are no items and no total, so only the title shows. A total of 0
  // is left out as well.
  const { items = [], total } = viewState.data ?? {};
  // After a failure the whole heading goes, including the button for the edit mode.
  if (viewState.state === 'failed') return null;
  return (
    <div className={styles.heading}>
      <h2>
        {title} {total || ''}
      </h2>
      {items.length > 0 && (
        <PillButton
          size="small"
          className={styles.toggle}
          tone={isEditing ? 'accent' : 'plain'}
          onClick={() => model.toggleEditing()}
        >
          {isEditing ? '完成' : '管理'}
        </PillButton>
      )}
    </div>
  );
}
