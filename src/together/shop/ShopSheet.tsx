import { type ReactNode, useId } from 'react';
import { Sheet } from '#/widgets/sheet/Sheet';
import { SheetCloseButton, SheetHeader } from '#/widgets/sheet/SheetHeader';
import styles from './shopSheet.module.css';

interface ShopSheetProps {
  title: string;
  /** Shown at the start of the title's line. */
  leading?: ReactNode;
  children: ReactNode;
}

/** The light green sheet for spending and buying coins. */
export function ShopSheet({ title, leading, children }: ShopSheetProps) {
  const titleId = useId();
  return (
    <Sheet titleId={titleId} background="linear-gradient(to bottom left, var(--color-shop), white)">
      <SheetHeader
        title={<span className={styles.title}>{title}</span>}
        titleId={titleId}
        leading={leading && <div className={styles.leading}>{leading}</div>}
        trailing={<SheetCloseButton />}
      />
      {children}
    </Sheet>
  );
}
