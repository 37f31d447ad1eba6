import { useAnswer } from '../dialog/useAnswer';
import { pushSheet, Sheet } from './Sheet';
import styles from './sheet.module.css';

/** Answers the index of the chosen option. */
export function showActionSheet(options: readonly string[]): Promise<number | undefined> {
  return pushSheet<number>(<ActionSheet options={options} />);
}

function ActionSheet({ options }: { options: readonly string[] }) {
  const answer = useAnswer<number>();
  return (
    <Sheet name="请选择">
      <div className={styles.options}>
        {options.map((option, index) => (
          <button
            // biome-ignore lint/suspicious/noArrayIndexKey: the options stay, and two may read alike
            key={index}
            type="button"
            className={styles.option}
            onClick={() => answer(index)}
          >
            {option}
          </button>
        ))}
      </div>
      <button type="button" className={styles.cancelRow} onClick={() => answer()}>
        取消
      </button>
    </Sheet>
  );
}
