import type { ReactNode } from 'react';
import { navigation } from '#/navigation/navigator';

/** `left` cancels, `right` confirms. */
export type ConfirmDialogButton = 'left' | 'right';

export interface ConfirmDialogArgs {
  title: string;
  message: string;
  confirmText?: string;
  cancelText?: string;
  /** Replaces the message. */
  content?: ReactNode;
}

type ConfirmDialogOptions = Partial<Omit<ConfirmDialogArgs, 'title'>>;

/** Going back counts as `left`. An empty `cancelText` leaves only the confirm button. */
export async function showConfirmDialog(
  title: string,
  options?: ConfirmDialogOptions,
): Promise<ConfirmDialogButton> {
  return (await askInConfirmDialog(title, options)) ?? 'left';
}

/** For a dialog whose left button does something: resolves with undefined when the user goes back. */
export function askInConfirmDialog(
  title: string,
  { message = '', cancelText = '取消', ...rest }: ConfirmDialogOptions = {},
): Promise<ConfirmDialogButton | undefined> {
  const args: ConfirmDialogArgs = { title, message, cancelText, ...rest };
  return navigation.pushLocation<ConfirmDialogButton>('/confirm_page', args);
}
