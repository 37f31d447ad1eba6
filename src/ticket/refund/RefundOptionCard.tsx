import { ChevronRight } from 'lucide-react';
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
        {onMore ? (
          <button type="button" className={styles.terms} onClick={explain}>
            {subtitle}
            <ChevronRight size={14} strokeWidth={2.5} aria-label="查看退款政策" />
          </button>
        ) : (
          <p className={styles.terms}>{subtitle}</p>
        )}
        <p className={styles.tip}>{tip}</p>
      </div>
      <Checkbox name={title} checked={isChosen} onChange={onChange} />
    </div>
  );
}
