import { openCreatePostPaywall, showProfessionalPurchaseSheet } from '#/club/routes';
import { loadClubEdition } from '#/club/shared/clubEdition';
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { UserStateService } from '#/services/userState';
import { runActionWithErrorToast } from '#/widgets/toast/runActionWithErrorToast';
import { showTextToast } from '#/widgets/toast/toasts';
import type { EditorViewModel } from '../EditorViewModel';
import {
  checkGate,
  checkProfessionalTemplate,
  type GateAnswer,
  type GatedControl,
  isLocked,
} from './gates';

export const lockedText = '暂不允许编辑';

/** Whether the control may be used; otherwise says why not, or sells what is missing. */
export async function passGate(
  { state: { mode }, clubId }: EditorViewModel,
  control: GatedControl,
  { group, wanted }: { group?: { isNew: boolean }; wanted?: number } = {},
): Promise<boolean> {
  if (isLocked(control, mode, group)) {
    showTextToast(lockedText);
    return false;
  }
  return pass(
    async () => checkGate(control, await loadEdition(clubId), wanted),
    () => showProfessionalPurchaseSheet(clubId),
  );
}

/** For the tab "专业". */
export async function chooseProfessionalTemplate(model: EditorViewModel): Promise<void> {
  const { clubId, state } = model;
  const check = async () => {
    const { saleFreeUserId } = getService(AppShellService);
    const ownId = getService(UserProfileStore).getCurrentUserProfile()?.id;
    if (saleFreeUserId && ownId === saleFreeUserId) return 'open';
    return checkProfessionalTemplate(await loadEdition(clubId, true), state.clubStatus);
  };
  const isOpen = await pass(check, () => openCreatePostPaywall({ clubID: clubId }));
  if (isOpen) model.setTemplateKind('professional');
}

async function pass(check: () => Promise<GateAnswer>, sell: () => unknown): Promise<boolean> {
  let answer: GateAnswer | undefined;
  await runActionWithErrorToast(async () => {
    answer = await check();
    if (answer === 'sell') await sell();
    else if (answer !== 'open') showTextToast(answer.refusal);
  });
  return answer === 'open';
}

/** What is known of the current club needn't be asked at every tap. */
function loadEdition(clubId: string, mustRefresh = false) {
  const userState = getService(UserStateService);
  if (clubId !== userState.currentClubId) return loadClubEdition(clubId);
  const status = mustRefresh
    ? userState.refreshClubSubscriptionStatus()
    : userState.getClubSubscriptionStatus();
  return loadClubEdition(clubId, status);
}
