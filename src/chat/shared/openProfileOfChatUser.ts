import { wrapAsViewState } from '#/data/viewState';
import { openProfilePage } from '#/profile/routes';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showTextToast } from '#/widgets/toast/toasts';
import { loadImUserProfile } from './imUserProfile';

/** For a tapped face. */
export async function openProfileOfChatUser(imId: string): Promise<void> {
  await awaitViewStateWithToast(wrapAsViewState(loadImUserProfile(imId)), (person) =>
    person.id ? openProfilePage(person.id, person) : showTextToast('该用户不存在'),
  );
}
