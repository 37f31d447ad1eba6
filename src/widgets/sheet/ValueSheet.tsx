import { type ReactNode, useId } from 'react';
import { useLeavePage } from '#/navigation/pageHooks';
import { AppButton } from '../controls/AppButton';
import { Sheet } from './Sheet';
import { SheetHeader } from './SheetHeader';

interface ValueSheetProps {
  title: ReactNode;
  /** The way on, mostly a primary `AppButton`. */
  next: ReactNode;
  /** In place of "取消". */
  back?: ReactNode;
  children: ReactNode;
}

/** A sheet that asks for a value. */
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
