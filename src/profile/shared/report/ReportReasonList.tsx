/*
 * Renders the report reasons as checkboxes; the parent holds the selection and learns of changes
 * through `onSelect`.
 */
import { Checkbox } from '#/widgets/controls/Checkbox';
import styles from './report.module.css';
import { type ReportReason, reportReasons } from './reportReasons';

interface ReportReasonListProps {
  /**
   * Compared by identity, so it must be an element of `reportReasons`, not a copy. The type would
   * not do: two reasons share `VULGAR`.
   */
  selected: ReportReason | undefined;
  onSelect: (reason: ReportReason | undefined) => void;
}

/** At most one reason can be selected. A second tap clears it. */
export function ReportReasonList({ selected, onSelect }: ReportReasonListProps) {
  return (
    <ul className={styles.reasons}>
      {reportReasons.map((reason) => (
        <li key={reason.label}>
          {reason.label}
          <Checkbox
            name={reason.label}
            checked={reason === selected}
            onChange={(isChecked) => onSelect(isChecked ? reason : undefined)}
          />
        </li>
      ))}
    </ul>
  );
}
