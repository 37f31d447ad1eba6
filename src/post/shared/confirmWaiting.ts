import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';

export const waitingNotice = '候补上车不是上车成功，车上有人下车后，会按照候补顺序上车';

/** Explains that the waiting list is no confirmed place. */
export async function confirmWaiting(): Promise<boolean> {
  return (await showConfirmDialog('确定候补上车吗?', { message: waitingNotice })) === 'right';
}
