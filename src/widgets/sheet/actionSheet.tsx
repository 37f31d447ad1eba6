import { useLeavePage } from '#/navigation/pageHooks';
import { useAnswer } from '../dialog/useAnswer';
import { pushSheet, Sheet } from './Sheet';
import styles from './sheet.module.css';

/** An external link. The sheet stays open, so that the user can try again. */
export interface ActionLink {
  text: string;
  url: string;
}

type ActionOption = string | ActionLink;

/** Resolves with the index of the chosen option. */
export function showActionSheet(options: readonly ActionOption[]): Promise<number | undefined> {
  return pushSheet<number>(<ActionSheet options={options} />);
}

interface Action {
  label: string;
  run: () => unknown;
}

/** Shows the actions and runs the chosen one. */
export async function offerActions(actions: readonly Action[]): Promise<void> {
  const choice = await showActionSheet(actions.map(({ label }) => label));
  if (choice !== undefined) await actions[choice]?.run();
}

function ActionSheet({ options }: { options: readonly ActionOption[] }) {
  const answer = useAnswer<number>();
  const leavePage = useLeavePage();
  return (
    <Sheet name="请选择">
      <div className={styles.options}>
        {options.map((option, index) =>
          typeof option === 'string' ? (
            <button
              // biome-ignore lint/suspicious/noArrayIndexKey: the options never change, and two may have the same text
              key={index}
              type="button"
              className={styles.option}
              onClick={() => answer(index)}
            >
              {option}
            </button>
          ) : (
            <a
              key={option.url}
              className={styles.option}
              href={option.url}
              target="_blank"
              rel="noopener noreferrer"
            >
              {option.text}
            </a>
          ),
        )}
      </div>
      <button type="button" className={styles.cancelRow} onClick={leavePage}>
        取消
      </button>
    </Sheet>
  );
}
