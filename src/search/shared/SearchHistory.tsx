/*
 * Shows the keywords of earlier searches as buttons, with a hint in their place while there are
 * none. It holds no state: taps go to the caller, which searches again or clears the list.
 */
import { Trash2 } from 'lucide-react';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import styles from './searchHistory.module.css';

interface SearchHistoryProps {
  keywords: readonly string[];
  onSearch: (keyword: string) => unknown;
  onClear: () => unknown;
}

/**
 * Each keyword is its own React key, so the list must be free of duplicates. SearchHistoryModel
 * sees to that.
 */
export function SearchHistory({ keywords, onSearch, onClear }: SearchHistoryProps) {
  return (
    <section className={styles.history}>
      <div className={styles.heading}>
        <h2>历史搜索</h2>
        {keywords.length > 0 && (
          <IconLabelButton
            className={styles.clear}
            icon={<Trash2 size={14} aria-hidden />}
            label="清空"
            placement="left"
            onClick={onClear}
          />
        )}
      </div>
      {keywords.length === 0 && <p className={styles.hint}>搜过的词会留在这里，下次一点就到～</p>}
      <ul className={styles.keywords}>
        {keywords.map((keyword) => (
          <li key={keyword}>
            <button type="button" onClick={() => onSearch(keyword)}>
              {keyword}
            </button>
          </li>
        ))}
      </ul>
    </section>
  );
}
