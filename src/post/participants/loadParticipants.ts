/*
 * Fetches the tickets and the waiting list of a campaign side by side and shapes them for the
 * participant list. Tickets are merged into one item per person, while waiting entries are just
 * unwrapped to their profiles.
 */
import { peltraClient } from '#/data/clients';
import {
  type CampaignParticipant,
  ParticipantSignInStatus,
} from '#/proto/gen/peltra/participant_pb';
import type { UserBaseProfile } from '#/proto/gen/peltra/person_pb';
import type { Participant } from '../detail/participants/ParticipantRow';

/** A participant with all of their tickets. */
export interface ParticipantListItem extends Participant {
  /**
   * Belongs to the person's first ticket.
   */
  participantId: string;
  /** Shown under the name. */
  info: string;
  isInsured: boolean;
  /**
   * Tells of the first ticket only; later ones just raise the count.
   */
  isCheckedIn: boolean;
}

export interface ParticipantListData {
  items: readonly ParticipantListItem[];
  waiting: readonly UserBaseProfile[];
}

export async function loadParticipants(
  campaignId: string,
  clubId: string,
): Promise<ParticipantListData> {
  const client = peltraClient();
  // If either request fails, the whole load fails, so a half-filled list is never returned.
  const [{ participants }, { items }] = await Promise.all([
    client.callListCampaignParticipants({ campaignId }, { clubId }),
    client.callListWaitingParticipants({ campaignId }, { clubId }),
  ]);
  // The empty array drops waiting entries without a user.
  return {
    items: groupByPerson(participants),
    waiting: items.flatMap(({ user }) => user ?? []),
  };
}

/** The backend lists tickets. The first ticket of each person provides their details. */
export function groupByPerson(participants: readonly CampaignParticipant[]): ParticipantListItem[] {
  // A Map keeps insertion order, so people appear in the order of their first tickets.
  const items = new Map<string, ParticipantListItem>();
  for (const { user, status, participantInfo, hasInsurance, participantId } of participants) {
    // Without a user there is no id to group by.
    if (!user) continue;
    const known = items.get(user.id);
    if (known) known.ticketNumber++;
    else {
      items.set(user.id, {
        user,
        ticketNumber: 1,
        participantId,
        info: participantInfo,
        isInsured: hasInsurance,
        isCheckedIn: status === ParticipantSignInStatus.SIGNED,
      });
    }
  }
  return [...items.values()];
}
