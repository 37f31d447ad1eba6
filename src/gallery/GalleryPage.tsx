/*
 * Collects the `*.gallery.tsx` files of this folder and shows either one group or an index with a
 * search field. The argument of the route names the group. A group with its own page renders that,
 * a group with examples gets a section for each, and everything else leads to the index.
 */
import { type ComponentType, type ReactNode, useState } from 'react';
import { navigation } from '#/navigation/navigator';
import type { PageProps } from '#/navigation/routeDef';
import { Page } from '#/widgets/controls/Page';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { TextField } from '#/widgets/input/TextField';
import styles from './gallery.module.css';

/** The exports of a `*.gallery.tsx` file. */
interface GalleryGroup {
  /** By heading. A heading begins with the widget's name: "PillButton", "PillButton, disabled". */
  examples?: Record<string, ReactNode>;
  /** Instead of examples: a whole page, with the names of the widgets on it in `widgets`. */
  default?: ComponentType;
  widgets?: readonly string[];
}

/**
 * The path `./buttons.gallery.tsx` becomes the name `buttons`. With `eager`, all groups are
 * imported together with this page, so their top-level code runs even if only the index is shown.
 */
const groups = new Map(
  Object.entries(import.meta.glob<GalleryGroup>('./*.gallery.tsx', { eager: true })).map(
    ([path, group]) => [path.slice('./'.length, -'.gallery.tsx'.length), group],
  ),
);

function listWidgets({ examples = {}, widgets = [] }: GalleryGroup): string[] {
  // Cuts the heading at its first comma or colon: 'PillButton, large: the one thing to do on a
  // page' becomes 'PillButton'.
  const names = Object.keys(examples).map((heading) => heading.replace(/[,:].*/, ''));
  // The set keeps the first of equal names, so several headings for one widget give one entry.
  return [...new Set([...widgets, ...names])];
}

export default function GalleryPage({ args: name }: PageProps<string | null>) {
  // A missing or unknown name gives an empty group, which ends at the index below.
  const { examples, default: OwnPage } = groups.get(name ?? '') ?? {};
  if (OwnPage) return <OwnPage />;
  if (!name || !examples) return <GalleryIndex />;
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

function GalleryIndex() {
  const [wanted, setWanted] = useState('');
  const entries = [...groups].map(([name, group]) => ({ name, widgets: listWidgets(group) }));
  // A group is found by its own name or by a widget in it, in any letter case. A blank search
  // finds all groups.
  const found = entries.filter(({ name, widgets }) =>
    [name, ...widgets].some((text) => text.toLowerCase().includes(wanted.trim().toLowerCase())),
  );
  return (
    <Page bar={<PageAppBar title="Gallery" hasBackButton={false} />}>
      <div className={styles.search}>
        <TextField
          value={wanted}
          onChange={setWanted}
          placeholder="Find a widget by its name"
          canClear
        />
      </div>
      <ul className={styles.index}>
        {found.map(({ name, widgets }) => (
          <li key={name}>
            <button type="button" onClick={() => navigation.pushLocation(`/gallery?group=${name}`)}>
              {name}
              <small>{widgets.join(' · ')}</small>
            </button>
          </li>
        ))}
      </ul>
    </Page>
  );
}
