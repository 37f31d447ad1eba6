import { memo, type ReactNode, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { type CacheSnapshot, Virtualizer, type VirtualizerHandle } from 'virtua';
import { whenIdle } from '#/platform/whenIdle';
import { arrangeInLines } from './arrangeInLines';
import styles from './list.module.css';
import { useScroller } from './scroller';

export interface RowProps<Item, Model = unknown> {
  item: Item;
  index: number;
  /** The page's model, for what a row does; for what it shows beside the item, `useViewModelValue`. */
  model: Model;
}

export interface RowsProps<Item, Model> {
  /** A component of the page's file. Drawn anew only when its own item changes. */
  row: (props: RowProps<Item, Model>) => ReactNode;
  /** What tells one item from all others. */
  getKey: (item: Item) => string;
  model: Model;
  /** More than one make a grid. */
  columns?: number;
  /** Space between the rows, and between the columns. */
  gap?: number;
  /** For the margins around the rows. */
  className?: string;
}

interface ItemListProps<Item, Model> extends RowsProps<Item, Model> {
  items: readonly Item[];
}

/** Most of a screen, in pixels: a fling on a slow phone doesn't outrun the rows and their pictures. */
const drawnAhead = 600;

/** The rows' heights of lists that were on a page, so that one that comes back finds its place. */
const heightsOfRows = new WeakMap<readonly unknown[], CacheSnapshot>();

/** Draws those of the items that are in view, inside whatever part of the page scrolls them. */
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
  // What is in view comes first: a slow phone takes a moment for each row.
  const [ahead, setAhead] = useState(0);
  useEffect(() => whenIdle(() => setAhead(drawnAhead)), []);
  useLayoutEffect(
    () => () => {
      if (rows.current) heightsOfRows.set(items, rows.current.cache);
    },
    [items],
  );
  // Made once for each change of the items: scrolling compares them and draws only what comes into view.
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
        bufferSize={ahead}
        scrollRef={scroller}
        startMargin={offset}
        as="ul"
        item="li"
      >
        {lines}
      </Virtualizer>
    </div>
  );
}

interface DrawnRowProps<Item, Model> extends RowProps<Item, Model> {
  row: RowsProps<Item, Model>['row'];
}

const Row = memo(function Row<Item, Model>({ row: Content, ...props }: DrawnRowProps<Item, Model>) {
  return <Content {...props} />;
}) as <Item, Model>(props: DrawnRowProps<Item, Model>) => ReactNode;
