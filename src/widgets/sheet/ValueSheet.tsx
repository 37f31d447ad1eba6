import { type ReactNode, useId } from 'react';
import { useLeavePage } from '#/navigation/pageHooks';
import { AppButton } from '../controls/AppButton';
import { Sheet } from './Sheet';
import { SheetHeader } from './SheetHeader';

interface ValueSheetProps {
  title: ReactNode;
  /** The confirm button, usually a primary `AppButton`. */
  next: ReactNode;
  /** Replaces the "取消" button. */
  back?: ReactNode;
  children: ReactNode;
}

/** The layout of all sheets that ask for a value. */
export function ValueSheet({ title, next, back, children }: ValueSheetProps) {
  const titleId = useId();
  const leavePage = useLeavePage();
  const cancelButton = <AppButton onClick={leavePage}>取消</AppButton>;
  return (
    <Sheet titleId={titleId}>
      <SheetHeader title={title} titleId={titleId} leading={back || cancelButton} trailing={next} />
      {children}
    </Sheet>
  );
}
