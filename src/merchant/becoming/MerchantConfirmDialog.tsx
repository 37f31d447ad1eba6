/*
 * Shows the given rows in a modal overlay and turns the user's choice into a boolean. The two
 * buttons answer 'left' or 'right', and the awaited overlay hands that answer back to the caller,
 * which goes on only after 'right'.
 */
import { navigation } from '#/navigation/navigator';
import { PillButton } from '#/widgets/controls/PillButton';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import signingUrl from './assets/signing.svg';
import styles from './merchantConfirmDialog.module.css';
import type { MerchantConfirmRow } from './papers';

/** Shows all input for a last check. Returns true when the user has confirmed it. */
export async function confirmPapers(rows: readonly MerchantConfirmRow[]): Promise<boolean> {
  const answer = await navigation.pushOverlay(<MerchantConfirmDialog rows={rows} />, {
    barrier: 'var(--color-barrier)',
  });
  // Whatever isn't 'right' counts as not confirmed, so an overlay that ends without an answer
  // can't start a submission.
  return answer === 'right';
}

/**
 * Labels serve as React keys, so they must differ within one set of rows.
 */
function MerchantConfirmDialog({ rows }: { rows: readonly MerchantConfirmRow[] }) {
  const answer = useAnswer();
  return (
    <div className={styles.stage}>
      <section className={styles.card} role="dialog" aria-modal="true" aria-label="确认信息">
        <img src={signingUrl} width={88} height={88} alt="" />
        <dl className={styles.rows}>
          {rows.map(({ label, value }) => (
            <div key={label}>
              <dt>{label}</dt>
              <dd>{value}</dd>
            </div>
          ))}
        </dl>
        <div className={styles.buttons}>
          <PillButton size="medium" tone="plain" onClick={() => answer('left')}>
            修改
          </PillButton>
          <PillButton size="medium" tone="dark" onClick={() => answer('right')}>
            确认无误并提交
          </PillButton>
        </div>
      </section>
    </div>
  );
}
