import { CircleHelp } from 'lucide-react';
import { Checkbox } from '#/widgets/controls/Checkbox';
import { useBusyAction } from '#/widgets/controls/useBusyAction';
import styles from './refund.module.css';

interface RefundOptionCardProps {
  title: string;
  subtitle: string;
  tip: string;
  isChosen: boolean;
  /** Called with false when the user clears the choice. */
  onChange: (isChosen: boolean) => void;
  /** Called when the user asks for an explanation of the subtitle. */
  onMore?: (() => unknown) | undefined;
}

/** One way to return a ticket. */
export function RefundOptionCard({
  title,
  subtitle,
  tip,
  isChosen,
  onChange,
  onMore,
}: RefundOptionCardProps) {
  const [explain] = useBusyAction(onMore);
  return (
    <div className={styles.option}>
      <div>
        <h4>{title}</h4>
        <p className={styles.terms}>
          {subtitle}
          {onMore && (
            <button type="button" aria-label="查看退款政策" onClick={explain}>
              <CircleHelp size={16} aria-hidden />
            </button>
          )}
        </p>
        <p className={styles.tip}>{tip}</p>
      </div>
      <Checkbox name={title} checked={isChosen} onChange={onChange} />
    </div>
  );
}
