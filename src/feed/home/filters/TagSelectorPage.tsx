import { useEffect, useState } from 'react';
import type { PageProps } from '#/navigation/routeDef';
import type { OperationalConfig, PostTagConfig_Item } from '#/proto/gen/peltra/config_pb';
import { watchOperationalConfig } from '#/services/operationalConfig';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import type { TagSelection, TagSelectorArgs } from '../../routes';
import { FilterPanel } from './FilterPanel';
import styles from './tagSelector.module.css';

export default function TagSelectorPage({ args }: PageProps<TagSelectorArgs>) {
  const answer = useAnswer<TagSelection>();
  const [selected, setSelected] = useState(args.tag);
  const [selection, setSelection] = useState<TagSelection>({ action: 'cancel' });
  const tags = useSelectorTags();

  function select(tag: PostTagConfig_Item) {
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

function useSelectorTags(): PostTagConfig_Item[] {
  const [tags, setTags] = useState<PostTagConfig_Item[]>([]);
  useEffect(() => {
    async function watch() {
      for await (const config of watchOperationalConfig()) setTags(listSelectorTags(config));
    }
    void watch();
  }, []);
  return tags;
}

/** The types to choose from, in the operators' order. */
function listSelectorTags({ selectedTagIds, postTags }: OperationalConfig): PostTagConfig_Item[] {
  return selectedTagIds.flatMap((id) => postTags.find((tag) => tag.id === id) ?? []);
}
