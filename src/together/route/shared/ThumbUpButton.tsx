import { ThumbsUp } from 'lucide-react';
import type { ListIntelligenceResponse_Item } from '#/proto/gen/route_pb';
import styles from './thumbUpButton.module.css';
import { toggleThumbUp, useThumbUps } from './thumbUps';

/** Marks a report as useful, and shows how many people have done so. */
export function ThumbUpButton({ item }: { item: ListIntelligenceResponse_Item }) {
  const { hasOwn, count } = useThumbUps(item);
  return (
    <button
      type="button"
      className={styles.button}
      aria-pressed={hasOwn}
      onClick={() => toggleThumbUp(item)}
    >
      <ThumbsUp size={16} aria-hidden />
      {count > 0 ? `${count}有用` : '有用'}
    </button>
  );
}
