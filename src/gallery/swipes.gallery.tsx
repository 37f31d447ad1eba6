/*
 * Shows swiping at three levels: rows that swipe open, in lists that scroll, in tabs that swipe
 * sideways. The page owns the selected tab, and each list owns its rows, so deleting in one tab
 * leaves the others alone.
 */
import { useState } from 'react';
import { Page } from '#/widgets/controls/Page';
import { SwipedTabs } from '#/widgets/controls/SwipedTabs';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { Avatar } from '#/widgets/people/Avatar';
import { SwipeRow } from '#/widgets/row/SwipeRow';
import { showTextToast } from '#/widgets/toast/toasts';
import { pictures } from './samples';
import styles from './swipes.module.css';

/**
 * Written by hand, so it must be kept in step with the widgets used below.
 */
export const widgets = ['SwipedTabs', 'SwipeRow'];

const names = ['消息', '徒步', '骑行', '露营', '桨板', '飞盘'];

function Conversations({ title }: { title: string }) {
  // The function form builds the ids 1 to 20 on the first render only.
  const [ids, setIds] = useState(() => Array.from({ length: 20 }, (_, index) => index + 1));

  async function remove(id: number) {
    const answer = await showConfirmDialog('确认删除该会话吗？');
    // Filters the list as it is once the dialog has been answered, not as it was when the dialog
    // opened, so rows removed meanwhile stay removed. Any answer but 'right' keeps the row.
    if (answer === 'right') setIds((rest) => rest.filter((other) => other !== id));
  }

  return (
    <ul className={styles.list}>
      {ids.map((id) => (
        <li key={id}>
          <SwipeRow action="删除" onAction={() => remove(id)}>
            <button
              type="button"
              className={styles.conversation}
              onClick={() => showTextToast(`打开${title}${id}`)}
            >
              <Avatar url={pictures.face} size={48} />
              {title}
              {id}
            </button>
          </SwipeRow>
        </li>
      ))}
    </ul>
  );
}

/** Rows to swipe, inside scrolling lists, inside swipeable tabs. */
export default function SwipesPage() {
  // Tabs and lists are both made from names, so an index means the same in both.
  const [index, setIndex] = useState(0);
  return (
    <Page title="swipes">
      <SwipedTabs names={names} selectedIndex={index} onSelect={setIndex}>
        {names.map((name) => (
          <Conversations key={name} title={name} />
        ))}
      </SwipedTabs>
    </Page>
  );
}
