/*
 * Takes a person from a campaign to its group chat. It first checks that they may enter, then
 * joins the campaign's party and finally opens the chat room that the party names. Each step can
 * end the attempt, and a refusal or a missing group is told in a toast.
 */
import { openChatWithConversationId, toGroupConversationId } from '#/chat/routes';
import { partnerClient } from '#/data/clients';
import { onceOnlyTimeoutMs } from '#/data/postRpc';
import { type ViewState, wrapAsViewState } from '#/data/viewState';
import { rememberPlace } from '#/navigation/place';
import type { Post } from '#/proto/gen/peltra/campaign_pb';
import { getService } from '#/services/locator';
import { UserStateService } from '#/services/userState';
import { awaitViewStateWithToast } from '#/widgets/toast/awaitViewStateWithToast';
import { showTextToast } from '#/widgets/toast/toasts';
import type { ParticipantStatusBundle } from './postDetailData';

/** Opens the group chat of a campaign. Only its participants and the club's staff may enter. */
export async function enterPartyChat(
  { clubId, partnerPartyId }: Pick<Post, 'clubId' | 'partnerPartyId'>,
  loadStatuses: () => Promise<ViewState<ParticipantStatusBundle>>,
): Promise<void> {
  // Taken before the first request, so that the chat doesn't open on top of another page if the
  // person has moved on meanwhile.
  const isHere = rememberPlace();
  const userState = getService(UserStateService);
  const { data: clubs = [] } = await userState.refreshStaffClubs();
  // Staff skip the loading of statuses. If the clubs couldn't be loaded, the list is empty and the
  // person must qualify in one of the ways below.
  if (!clubs.some((club) => club.clubId === clubId)) {
    const { data } = await awaitViewStateWithToast(loadStatuses());
    if (!data) return;
    const isParticipant = data.statuses.items.some(({ isJoined }) => isJoined);
    // The further check of the club runs only for people who haven't joined any group.
    if (!isParticipant && !(await userState.checkManages(clubId))) {
      showTextToast('上车后可加入群组');
      return;
    }
  }
  // Comes after the permission check, so outsiders are told to sign up first, even if there is no
  // group.
  if (!partnerPartyId) {
    showTextToast('当前活动没有群组');
    return;
  }
  const joining = wrapAsViewState(joinParty(partnerPartyId));
  await awaitViewStateWithToast(joining, async (chatRoomId) => {
    if (!chatRoomId) showTextToast('抱歉，没有找到聊天室');
    else if (isHere()) await openChatWithConversationId(toGroupConversationId(chatRoomId), '');
  });
}

/** Safe to call again after joining. */
async function joinParty(partyId: string): Promise<string | undefined> {
  // The request requires a position, but a campaign has none to send.
  const locationWgs84 = { latitude: 0, longitude: 0 };
  // Joining must succeed before the chat room is looked up. An error from either request rejects
  // the promise, which the caller has wrapped as a view state.
  await partnerClient().callJoinParty({ partyId, locationWgs84 }, { timeoutMs: onceOnlyTimeoutMs });
  const { party } = await partnerClient().callGetParty({ partyId });
  return party?.chatRoomId;
}
