import { memo, type ReactNode, useLayoutEffect, useMemo, useRef } from 'react';
import {
  type CacheSnapshot,
  type CustomItemComponentProps,
  Virtualizer,
  type VirtualizerHandle,
} from 'virtua';
import { arrangeInLines } from './arrangeInLines';
import styles from './list.module.css';
import { useScroller } from './scroller';
import { useRowsAround } from './useRowsAround';

export interface RowProps<Item, Model = unknown> {
  item: Item;
  index: number;
  /** The page's model, for the actions of a row. To show a value of the model, use `useViewModelValue`. */
  model: Model;
}

export interface RowsProps<Item, Model> {
  /** A component defined outside the page's render. It renders again only when its own item changes. */
  row: (props: RowProps<Item, Model>) => ReactNode;
  /** A unique key of the item. */
  getKey: (item: Item) => string;
  model: Model;
  /** More than one column makes a grid. */
  columns?: number;
  /** The space between rows and between columns. */
  gap?: number;
  /** Set the margins around the rows here. */
  className?: string;
}

interface ItemListProps<Item, Model> extends RowsProps<Item, Model> {
  items: readonly Item[];
}

/** Row heights of unmounted lists, by their items: a list that is mounted again restores its scroll position. */
const heightsOfRows = new WeakMap<readonly unknown[], CacheSnapshot>();

/** A virtual list: renders only the visible items, in whatever element scrolls the list. */
export function ItemList<Item, Model>({
  items,
  row,
  getKey,
  model,
  columns = 1,
  gap = 0,
  className = '',
}: ItemListProps<Item, Model>) {
  const list = useRef<HTMLDivElement>(null);
  const rows = useRef<VirtualizerHandle>(null);
  const { scroller, offset } = useScroller(list);
  const [around, drawAround] = useRowsAround(rows, items);
  useLayoutEffect(
    () => () => {
      if (rows.current) heightsOfRows.set(items, rows.current.cache);
    },
    [items],
  );
  // Memoized: scrolling compares these elements and renders only the new ones.
  const lines = useMemo(
    () =>
      arrangeInLines(items, getKey, columns).map((line, lineIndex) => (
        <div
          key={getKey(line[0])}
          className={styles.line}
          style={{ columnGap: gap, paddingTop: lineIndex && gap, '--columns': columns }}
        >
          {line.map((item, column) => (
            <Row
              key={getKey(item)}
              row={row}
              item={item}
              index={lineIndex * columns + column}
              model={model}
            />
          ))}
        </div>
      )),
    [items, row, getKey, model, columns, gap],
  );
  return (
    <div ref={list} className={`${styles.items} ${className}`}>
      <Virtualizer
        ref={rows}
        cache={heightsOfRows.get(items)}
        bufferSize={0}
        keepMounted={around}
        onScroll={drawAround}
        onResize={drawAround}
        scrollRef={scroller}
        startMargin={offset}
        as="ul"
        item={ListItem}
      >
        {lines}
      </Virtualizer>
    </div>
  );
}

/** The library hides each row until it is measured. That would compute the styles of its content twice. */
const ListItem = ({ style, ref, children }: CustomItemComponentProps) => (
  <li ref={ref} style={{ ...style, visibility: undefined }}>
    {children}
  </li>
);

interface DrawnRowProps<Item, Model> extends RowProps<Item, Model> {
  row: RowsProps<Item, Model>['row'];
}

const Row = memo(function Row<Item, Model>({ row: Content, ...props }: DrawnRowProps<Item, Model>) {
  return <Content {...props} />;
}) as <Item, Model>(props: DrawnRowProps<Item, Model>) => ReactNode;
