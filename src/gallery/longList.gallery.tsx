/*
 * Hands a thousand trips to ItemList directly, without paging and without a view model.
 */
import { Page } from '#/widgets/controls/Page';
import { ItemList } from '#/widgets/list/ItemList';
import { buildTrip, TripRow } from './trips';
import styles from './trips.module.css';

export const widgets = ['ItemList'];

/**
 * Built once while the module loads, with numbers 0 to 999, so rendering the page again does not
 * build them again.
 */
const trips = Array.from({ length: 1000 }, (_, number) => buildTrip(number));

/** A very long list, to measure the scrolling. */
export default function LongListPage() {
  return (
    <Page title="longList">
      <ItemList
        className={styles.list}
        items={trips}
        row={TripRow}
        getKey={({ id }) => id}
        model={null}
        gap={12}
      />
    </Page>
  );
}
