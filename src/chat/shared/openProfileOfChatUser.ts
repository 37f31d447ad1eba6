import { wrapAsViewState } from '#/data/viewState';
import { openProfilePage } from '#/profile/routes';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showTextToast } from '#/widgets/toast/toasts';
import { loadImUserProfile } from './imUserProfile';

/** For a tapped face. */
export const openProfileOfChatUser = (imId: string): Promise<void> =>
  findChatUser(imId, (person) => openProfilePage(person.id, person));

/** Goes on with who somebody in a chat is in the app, or says that there is nobody. */
export async function findChatUser(
  imId: string,
  goOn: (person: UserBaseProfile) => unknown,
): Promise<void> {
  await awaitViewStateWithToast(wrapAsViewState(loadImUserProfile(imId)), (person) =>
    person.id ? goOn(person) : showTextToast('该用户不存在'),
  );
}
