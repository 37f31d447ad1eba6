import type { Database } from '../records.ts';
import type { QrTicket, Session, SmsChallenge, Upload, WeixinCode } from './accounts.ts';
import { createCampaigns } from './campaigns.ts';
import { createClubs } from './clubs.ts';
import { createParticipatedRecords } from './participatedRecords.ts';
import { createPeople } from './people.ts';
import type { Favorite, Report } from './reactions.ts';
import { createSkins } from './skins.ts';

/**
 * What the sandbox knows when nobody has used it yet. It is made anew at every start, its dates
 * counted from that moment; whatever people change since is kept beside it.
 */
export function createWorld(now: number) {
  const people = createPeople();
  const clubs = createClubs(people, now);
  return {
    people,
    ...clubs,
    ...createCampaigns(people, clubs, now),
    participatedRecords: createParticipatedRecords(clubs, now),
    /** By the person's id: when they last read what became of their orders. */
    recordReadings: [] as { id: string; readAt: number }[],
    skins: createSkins(now),
    favorites: [] as Favorite[],
    reports: [] as Report[],
    sessions: [] as Session[],
    smsChallenges: [] as SmsChallenge[],
    qrTickets: [] as QrTicket[],
    uploads: [] as Upload[],
    weixinCodes: [] as WeixinCode[],
    /** By the person's id. */
    summerWishes: [] as { id: string; text: string }[],
  };
}

export type WorldDatabase = Database<ReturnType<typeof createWorld>>;
