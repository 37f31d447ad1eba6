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

/** Without a cancel text there is only the confirm button. System back answers `left`. */
export async function showConfirmDialog(
  title: string,
  { message = '', cancelText = '取消', ...rest }: Partial<Omit<ConfirmDialogArgs, 'title'>> = {},
): Promise<ConfirmDialogButton> {
  const args: ConfirmDialogArgs = { title, message, cancelText, ...rest };
  const answer = await navigation.pushLocation<ConfirmDialogButton>('/confirm_page', args);
  return answer ?? 'left';
}
