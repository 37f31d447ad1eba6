import type { ReactNode } from 'react';
import { navigation } from '#/navigation/navigator';

/** `left` cancels, `right` confirms. */
export type ConfirmDialogButton = 'left' | 'right';

export interface ConfirmDialogArgs {
  title: string;
  message: string;
  confirmText?: string;
  cancelText?: string;
  /** Takes the message's place. */
  content?: ReactNode;
}

type ConfirmDialogOptions = Partial<Omit<ConfirmDialogArgs, 'title'>>;

/** Without a cancel text there is only the confirm button. System back answers `left`. */
export async function showConfirmDialog(
  title: string,
  options?: ConfirmDialogOptions,
): Promise<ConfirmDialogButton> {
  return (await askInConfirmDialog(title, options)) ?? 'left';
}

/** For a question whose left button does something: system back answers nothing. */
export function askInConfirmDialog(
  title: string,
  { message = '', cancelText = '取消', ...rest }: ConfirmDialogOptions = {},
): Promise<ConfirmDialogButton | undefined> {
  const args: ConfirmDialogArgs = { title, message, cancelText, ...rest };
  return navigation.pushLocation<ConfirmDialogButton>('/confirm_page', args);
}
