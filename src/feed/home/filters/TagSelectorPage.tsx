/*
 * Shows the configured tags as toggle buttons and answers the opener with what the user chose.
 * Taps change only the page's own state. Confirming sends the latest change, while closing sends
 * 'cancel' whatever was tapped before.
 */
import { useState } from 'react';
import type { PageProps } from '#/navigation/routeDef';
import type { OperationalConfig, PostTagConfig_Item } from '#/proto/gen/peltra/config_pb';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import type { TagSelection, TagSelectorArgs } from '../../routes';
import { useOperationalConfig } from '../../shared/useOperationalConfig';
import { FilterPanel } from './FilterPanel';
import styles from './tagSelector.module.css';

export default function TagSelectorPage({ args }: PageProps<TagSelectorArgs>) {
  const answer = useAnswer<TagSelection>();
  const [selected, setSelected] = useState(args.tag);
  // Confirming without any change therefore gives the same answer as closing the panel.
  const [selection, setSelection] = useState<TagSelection>({ action: 'cancel' });
  const config = useOperationalConfig();
  const tags = config ? listSelectorTags(config) : [];

  function select(tag: PostTagConfig_Item) {
    // A tap on the highlighted tag is no change, so confirming the tag the page was opened with
    // still answers 'cancel'.
    if (tag.id === selected?.id) return;
    setSelected(tag);
    setSelection({ action: 'select', tag });
  }

  function reset() {
    if (!selected) return;
    setSelected(undefined);
    setSelection({ action: 'reset' });
  }

  return (
    <FilterPanel
      name="选择类型"
      top={args.top}
      onClose={() => answer({ action: 'cancel' })}
      onReset={reset}
      onConfirm={() => answer(selection)}
    >
      <div className={styles.tags}>
        {tags.map((tag) => (
          <button
            key={tag.id}
            type="button"
            className={styles.tag}
            aria-pressed={tag.id === selected?.id}
            onClick={() => select(tag)}
          >
            #{tag.name}
          </button>
        ))}
      </div>
    </FilterPanel>
  );
}

/** The selectable types, in the order of the configuration. */
function listSelectorTags({ selectedTagIds, postTags }: OperationalConfig): PostTagConfig_Item[] {
  // An id without a matching tag yields an empty array, which flatMap drops: ids 3, 9, 1 with tags
  // 1 and 3 give 3, 1.
  return selectedTagIds.flatMap((id) => postTags.find((tag) => tag.id === id) ?? []);
}
