import { wrapAsViewState } from '#/data/viewState';
import { openProfilePage } from '#/profile/routes';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showTextToast } from '#/widgets/toast/toasts';
import { loadImUserProfile } from './imUserProfile';

export const openProfileOfChatUser = (imId: string): Promise<void> =>
  findChatUser(imId, (person) => openProfilePage(person.id, person));

/** Finds the profile for a chat account. Shows a toast when there is none. */
export async function findChatUser(
  imId: string,
  goOn: (person: UserBaseProfile) => unknown,
): Promise<void> {
  await awaitViewStateWithToast(wrapAsViewState(loadImUserProfile(imId)), (person) =>
    person.id ? goOn(person) : showTextToast('该用户不存在'),
  );
}
