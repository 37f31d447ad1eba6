import type { ComponentType, ReactNode } from 'react';
import { navigation } from '#/navigation/navigator';
import type { PageProps } from '#/navigation/routeDef';
import { Page } from '#/widgets/controls/Page';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import styles from './gallery.module.css';

/** What a `*.gallery.tsx` file exports: its examples, each under its heading, or a page of its own. */
interface GalleryGroup {
  examples?: Record<string, ReactNode>;
  default?: ComponentType;
}

const groups = new Map(
  Object.entries(import.meta.glob<GalleryGroup>('./*.gallery.tsx', { eager: true })).map(
    ([path, group]) => [path.slice('./'.length, -'.gallery.tsx'.length), group],
  ),
);

export default function GalleryPage({ args: name }: PageProps<string | null>) {
  const { examples, default: OwnPage } = groups.get(name ?? '') ?? {};
  if (OwnPage) return <OwnPage />;
  if (!name || !examples) {
    return (
      <Page bar={<PageAppBar title="Gallery" hasBackButton={false} />}>
        <ul className={styles.index}>
          {[...groups.keys()].map((group) => (
            <li key={group}>
              <button
                type="button"
                onClick={() => navigation.pushLocation(`/gallery?group=${group}`)}
              >
                {group}
              </button>
            </li>
          ))}
        </ul>
      </Page>
    );
  }
  return (
    <Page title={name}>
      {Object.entries(examples).map(([heading, example]) => (
        <section key={heading} className={styles.example}>
          <h2>{heading}</h2>
          {example}
        </section>
      ))}
    </Page>
  );
}
