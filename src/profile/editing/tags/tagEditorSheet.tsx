/*
 * Shows a sheet with the chosen tags above the offered ones, and saves the choice on request. Both
 * groups draw on one `TagEditorModel`: a press calls `select` or `unselect`, and the offered group
 * hides whatever is selected. The chosen tags stand outside `ViewModelHost`, so they don't depend
 * on the offered list being loaded. Nothing is sent before the save button is pressed, and the
 * sheet answers only after a full success.
 */
import { Plus, X } from 'lucide-react';
import { type ReactNode, useId } from 'react';
import { useLeavePage } from '#/navigation/pageHooks';
import closeUrl from '#/widgets/assets/ic_close.svg';
import { IconButton } from '#/widgets/controls/IconButton';
import { PillButton } from '#/widgets/controls/PillButton';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { useUnsavedGuard } from '#/widgets/dialog/useUnsavedGuard';
import { pushSheet, Sheet } from '#/widgets/sheet/Sheet';
import { showTextInputSheet } from '#/widgets/sheet/textInputSheet';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import { TagEditorModel } from './TagEditorModel';
import styles from './tagEditor.module.css';

/** Lets the user edit and save their own tags. */
export const openTagEditor = (tags: readonly string[]) =>
  pushSheet<void>(<TagEditorSheet tags={tags} />);

function TagEditorSheet({ tags }: { tags: readonly string[] }) {
  // The model starts from the tags that were passed on opening and then keeps both the choice and
  // what is already saved.
  const model = usePageViewModel(() => new TagEditorModel(tags));
  const answer = useAnswer<void>();
  const leavePage = useLeavePage();
  const titleId = useId();

  // A typed tag needn't be among the offered ones. If it isn't, unselecting it removes it from
  // both groups, because the model only puts offered tags back in the list.
  async function addOwnTag() {
    // A sheet closed without an answer and a blank text both become an empty text, which `select`
    // ignores. It ignores a tag that is already selected too.
    model.select((await showTextInputSheet('新增标签'))?.trim() ?? '');
  }

  // After a failed save the sheet stays open with the choice intact, so pressing the button again
  // sends what is left.
  const [save, isSaving] = useBusyAction(async () => {
    if (await model.save()) answer();
  });
  // `hasChanges` compares the choice with the saved tags regardless of order, so removing a tag
  // and adding it again leaves nothing to guard.
  useUnsavedGuard(model.hasChanges, isSaving);

  return (
    <Sheet titleId={titleId}>
      <div className={styles.editor}>
        <header className={styles.banner}>
          <IconButton src={closeUrl} name="关闭" onClick={leavePage} />
          <h2 id={titleId}>选择个性标签，丰富有趣的你</h2>
        </header>
        {/* Disabled while saving: later choices would be lost. */}
        <div className={styles.content} inert={isSaving}>
          <TagGroup title="我的标签">
            <button type="button" onClick={addOwnTag}>
              <Plus size={20} aria-hidden />
              新增标签
            </button>
            {model.selected.map((tag) => (
              <button
                key={tag}
                type="button"
                aria-pressed="true"
                onClick={() => model.unselect(tag)}
              >
                <span>{tag}</span>
                <X size={16} aria-hidden />
              </button>
            ))}
          </TagGroup>
          <ViewModelHost model={model}>
            {(offer) => (
              <TagGroup title="全部标签">
                {offer
                  .filter((tag) => !model.selected.includes(tag))
                  .map((tag) => (
                    <button
                      key={tag}
                      type="button"
                      aria-pressed="false"
                      onClick={() => model.select(tag)}
                    >
                      <span>{tag}</span>
                      <Plus className={styles.plus} size={16} aria-hidden />
                    </button>
                  ))}
              </TagGroup>
            )}
          </ViewModelHost>
        </div>
        <footer className={styles.footer}>
          <PillButton size="medium" onClick={save}>
            保存
          </PillButton>
        </footer>
      </div>
    </Sheet>
  );
}

/**
 * The generated id ties the heading to its section. It differs for each group, so the two on the
 * sheet don't take each other's name.
 */
function TagGroup({ title, children }: { title: string; children: ReactNode }) {
  const titleId = useId();
  return (
    <section aria-labelledby={titleId}>
      <h3 id={titleId}>{title}</h3>
      <div className={styles.tags}>{children}</div>
    </section>
  );
}
