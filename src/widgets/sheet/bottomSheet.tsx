/*
 * Builds general-purpose sheets from optional parts: a header, the content and a cancel row. Both
 * specialised functions end in `showAppBottomSheet`, which hands the barrier to `pushSheet` and
 * the remaining options to the component. The close button and the cancel row leave the page
 * without an answer, while the content has to answer for itself.
 */
import { type ReactNode, useId } from 'react';
import { useLeavePage } from '#/navigation/pageHooks';
import { pushSheet, Sheet } from './Sheet';
import { SheetCloseButton, SheetHeader } from './SheetHeader';
import styles from './sheet.module.css';

export interface AppBottomSheetOptions {
  title?: ReactNode;
  leading?: ReactNode;
  /** Replaces the close button. */
  trailing?: ReactNode;
  hasCloseButton?: boolean;
  hasHeader?: boolean;
  headerHeight?: number;
  /** A cancel button at the bottom. By default only without a header. */
  hasCancelRow?: boolean;
  /** The maximum height of header and content together. */
  height?: number;
  /** The content always has the full `height`. */
  isFixedHeight?: boolean;
  hasRoundedTop?: boolean;
  background?: string;
  barrier?: string;
}

/** Shows the content in a sheet. The content closes it with `useAnswer`. */
export function showAppBottomSheet<Result>(
  content: ReactNode,
  { barrier, ...options }: AppBottomSheetOptions = {},
): Promise<Result | undefined> {
  // The barrier lies behind the sheet, so it is split off here and never reaches the component.
  // When undefined, `pushSheet` uses its own default.
  return pushSheet(<AppBottomSheet {...options}>{content}</AppBottomSheet>, barrier);
}

/** For content that has its own title and cancel button. */
export function showFixedHeightBottomSheet<Result>(
  height: number,
  content: ReactNode,
  { hasHeader }: Pick<AppBottomSheetOptions, 'hasHeader'> = {},
): Promise<Result | undefined> {
  // The empty title draws no heading and leaves the sheet without a `titleId`. An omitted
  // `hasHeader` arrives as undefined, so the component's default of true still applies and the
  // header appears with its close button.
  return showTitledBottomSheet('', height, content, { hasHeader });
}

export function showTitledBottomSheet<Result>(
  title: string,
  height: number,
  content: ReactNode,
  {
    leading,
    trailing,
    ...rest
  }: Pick<AppBottomSheetOptions, 'background' | 'leading' | 'trailing' | 'hasHeader'> = {},
): Promise<Result | undefined> {
  // The fixed settings follow the spread, so they win over it. An omitted `trailing` stays
  // undefined instead of becoming an empty wrapper, which lets the component fall back to the
  // close button.
  return showAppBottomSheet(content, {
    ...rest,
    title,
    height,
    isFixedHeight: true,
    hasCancelRow: false,
    leading: leading && <div className={styles.leading}>{leading}</div>,
    trailing: trailing && <div className={styles.trailing}>{trailing}</div>,
  });
}

/**
 * The default of `hasCancelRow` reads `hasHeader`, so it must come after it in this list. Without
 * a header, the cancel row takes over as the way out.
 */
function AppBottomSheet({
  children,
  title,
  leading,
  trailing,
  hasCloseButton = true,
  hasHeader = true,
  headerHeight = 56,
  hasCancelRow = !hasHeader,
  height = 500,
  isFixedHeight,
  hasRoundedTop = true,
  background,
}: Omit<AppBottomSheetOptions, 'barrier'> & { children: ReactNode }) {
  const leavePage = useLeavePage();
  // Passed to the sheet only if a heading is really drawn, since a label must not refer to a
  // missing element.
  const titleId = useId();
  return (
    <Sheet
      titleId={hasHeader && title ? titleId : undefined}
      background={background}
      isCard={!hasRoundedTop}
    >
      <div className={styles.frame} style={{ maxHeight: height }}>
        {hasHeader && (
          <SheetHeader
            title={title}
            titleId={titleId}
            height={headerHeight}
            leading={leading}
            trailing={trailing ?? (hasCloseButton && <SheetCloseButton />)}
          />
        )}
        <div
          className={styles.content}
          data-fixed={isFixedHeight || undefined}
          style={isFixedHeight ? { height } : undefined}
        >
          {children}
        </div>
        {hasCancelRow && (
          <button type="button" className={styles.cancelRow} onClick={leavePage}>
            取消
          </button>
        )}
      </div>
    </Sheet>
  );
}
