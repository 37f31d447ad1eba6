/*
 * Renders a fixed page of sample ID card photos: both sides done right, then the portrait side
 * once for each mistake in a table. It has no state and makes no calls.
 */
import { Page } from '#/widgets/controls/Page';
import emblemUrl from './assets/id_emblem.svg';
import portraitUrl from './assets/id_portrait.svg';
import styles from './examples.module.css';

/**
 * The first entry of a pair is the React key and the data-mistake value, the second is the visible
 * caption. The first must be unique and match what the stylesheet selects on.
 */
const mistakes = [
  ['blurred', '模糊不清'],
  ['cut', '边角缺失'],
  ['glare', '反光强烈'],
  ['small', '图片偏小'],
  ['tilted', '角度倾斜'],
  ['edited', '人为修改'],
] as const;

/** Examples of good photos of an ID card, and of photos that the bank refuses. */
export default function MerchantExamplePage() {
  return (
    <Page title="示例照片" className={styles.page}>
      <section className={styles.examples}>
        <h2>身份证正确示例</h2>
        <div className={styles.right}>
          <Example url={portraitUrl} caption="人像面" />
          <Example url={emblemUrl} caption="国徽面" />
        </div>
        <h2>身份证错误示例</h2>
        <div className={styles.wrong}>
          {mistakes.map(([mistake, caption]) => (
            <Example key={mistake} url={portraitUrl} caption={caption} mistake={mistake} />
          ))}
        </div>
      </section>
    </Page>
  );
}

interface ExampleProps {
  url: string;
  caption: string;
  /**
   * Left out for a good example. React then omits the data-mistake attribute altogether, so
   * attribute selectors don't match.
   */
  mistake?: string;
}

function Example({ url, caption, mistake }: ExampleProps) {
  return (
    <figure className={styles.example}>
      <div className={styles.photo} data-mistake={mistake}>
        <img src={url} alt="" />
      </div>
      <figcaption>{caption}</figcaption>
    </figure>
  );
}
