/*
 * Decides whether a control of the editor may be used and, where a better edition would help,
 * offers to sell it. passGate turns locked controls away at once; otherwise it and
 * chooseProfessionalTemplate each hand a check and a way to sell to pass, which runs them in that
 * order and boils the outcome down to a boolean. Callers wait for that boolean before they open a
 * sheet or change the draft.
 */
import { openCreatePostPaywall, showProfessionalPurchaseSheet } from '#/club/routes';
import { type ClubEdition, loadClubEdition } from '#/club/shared/clubEdition';
import { wrapAsViewState } from '#/data/viewState';
import { rememberPlace } from '#/navigation/place';
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { UserProfileStore } from '#/services/userProfileStore';
import { UserStateService } from '#/services/userState';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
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

/** Returns true if the control may be used. Otherwise says why not, or offers the edition. */
export async function passGate(
  { state: { mode }, clubId }: EditorViewModel,
  control: GatedControl,
  { group, wanted }: { group?: { isNew: boolean }; wanted?: number } = {},
): Promise<boolean> {
  // A lock follows from the mode and the group alone, so it is settled before the edition is
  // loaded.
  if (isLocked(control, mode, group)) {
    showTextToast(lockedText);
    return false;
  }
  return pass(
    async () => checkGate(control, await loadEdition(clubId), wanted),
    () => showProfessionalPurchaseSheet(clubId),
  );
}

/** Called when the user taps the tab "专业". */
export async function chooseProfessionalTemplate(model: EditorViewModel): Promise<void> {
  const { clubId, state } = model;
  const check = async () => {
    const { saleFreeUserId } = getService(AppShellService);
    const ownId = getService(UserProfileStore).getCurrentUserProfile()?.id;
    // Without the first test, a missing saleFreeUserId would equal a missing ownId and open the
    // template to a user without a profile.
    if (saleFreeUserId && ownId === saleFreeUserId) return 'open';
    return checkProfessionalTemplate(await loadEdition(clubId, true), state.clubStatus);
  };
  const isOpen = await pass(check, () => openCreatePostPaywall({ clubID: clubId }));
  if (isOpen) model.setTemplateKind('professional');
}

/** Also returns true right after a purchase. */
async function pass(
  check: () => Promise<GateAnswer>,
  sell: () => Promise<unknown>,
): Promise<boolean> {
  // Taken before the first await, because the user may leave the page while the check runs.
  const isHere = rememberPlace();
  const open = async () => {
    const answer = await check();
    // Keeps the toast and the shop from appearing over a place the user has moved on to.
    if (!isHere()) return false;
    if (typeof answer !== 'string') showTextToast(answer.refusal);
    // Only a sale that ends with 'professional' opens the control; a shop closed without a
    // purchase gives false.
    return answer === 'open' || (answer === 'sell' && (await sell()) === 'professional');
  };
  // The default keeps the control shut if the check ends without data.
  const { data: isOpen = false } = await awaitViewStateWithToast(wrapAsViewState(open()));
  return isOpen;
}

/** Uses the cached status of the current club, unless `mustRefresh` is set. */
export function loadEdition(clubId: string, mustRefresh = false): Promise<ClubEdition> {
  const userState = getService(UserStateService);
  // The status in UserStateService belongs to the current club and must not be passed on for
  // another one, so mustRefresh has no effect here.
  if (clubId !== userState.currentClubId) return loadClubEdition(clubId);
  const status = mustRefresh
    ? userState.refreshClubSubscriptionStatus()
    : userState.getClubSubscriptionStatus();
  return loadClubEdition(clubId, status);
}
