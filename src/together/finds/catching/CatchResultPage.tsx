/*
 * Renders one modal dialog whose wording hangs on a single flag. `allowNextCapture` picks the
 * heading, the text and the button label, and the same flag is the result the page closes with, so
 * whoever opened the route learns whether another attempt follows without deciding it again.
 */
import { useClosePage } from '#/navigation/pageHooks';
import type { PageProps } from '#/navigation/routeDef';
import { PillButton } from '#/widgets/controls/PillButton';
import { AppImage } from '#/widgets/image/AppImage';
import type { CatchResultRouteArgs } from '../routes';
import fieldUrl from './assets/escape.svg';
import styles from './catching.module.css';

/** Shown after a pet has escaped. */
export default function CatchResultPage({ args }: PageProps<CatchResultRouteArgs>) {
  // An empty `petImageUrl` leaves the picture out, while the texts and the button still appear.
  const { allowNextCapture, petImageUrl } = args;
  const close = useClosePage();
  return (
    <div className={styles.stage}>
      <div className={styles.result} role="dialog" aria-modal="true" aria-labelledby="catch-result">
        <img className={styles.field} src={fieldUrl} alt="" />
        <h1 id="catch-result" className={styles.title}>
          {allowNextCapture ? '差一点点！' : '它溜走了'}
        </h1>
        {petImageUrl && (
          <AppImage
            className={styles.pet}
            src={petImageUrl}
            width={148}
            height={200}
            fit="contain"
          />
        )}
        <p className={styles.outcome}>
          {allowNextCapture ? '它还没走远，再试一次吧' : '别难过，下次还会遇见它'}
        </p>
        <PillButton tone="dark" className={styles.button} onClick={() => close(allowNextCapture)}>
          {allowNextCapture ? '再抓一次' : '含泪收场'}
        </PillButton>
      </div>
    </div>
  );
}
