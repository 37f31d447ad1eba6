/*
 * Tells the person that the page isn't built yet, shows the current path without its query, and
 * offers a way back or to the main page.
 */
import { parseLocation } from './location';
import { navigation } from './navigator';
import { useRoute } from './pageHooks';
import styles from './pageStack.module.css';

/** Stands where a page is still to be built. */
export default function PlaceholderPage() {
  const { path } = parseLocation(useRoute().location);
  return (
    <div className={styles.notice}>
      <h1>这个页面还没有建好</h1>
      <p>{path}</p>
      <div className={styles.buttons}>
        <button type="button" onClick={() => navigation.popOrGoHome()}>
          返回
        </button>
      </div>
    </div>
  );
}
