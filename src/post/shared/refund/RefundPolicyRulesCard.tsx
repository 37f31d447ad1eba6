/*
 * Shows the refund rules as a table above a fixed note. If `describeRefundRules` returns no table,
 * the note stands alone.
 */
import styles from './refund.module.css';
import { describeRefundRules, type RefundRules } from './refundTiers';

/** The refund percentages and their deadlines. */
export function RefundPolicyRulesCard(rules: RefundRules) {
  const table = describeRefundRules(rules, new Date());
  // Titles and cell texts serve as keys, so they must differ within a row, and first cells between
  // rows. Rows that haven't expired get no `data-expired` attribute at all.
  return (
    <div>
      {table && (
        <table className={styles.table}>
          <thead>
            <tr>
              {table.header.map((title) => (
                <th key={title}>{title}</th>
              ))}
            </tr>
          </thead>
          <tbody>
            {table.rows.map(({ cells, isExpired }) => (
              <tr key={cells[0]} data-expired={isExpired || undefined}>
                {cells.map((cell) => (
                  <td key={cell}>{cell}</td>
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      )}
      <p className={styles.note}>* 无法退票时，建议在活动开始3小时前及时转票。</p>
    </div>
  );
}
