/*
 * Creates sample news about participants for three fixed clubs by combining each club with the
 * same four events. The people come from the club's members, and the times are counted back from
 * the given moment, so the result depends on nothing but the arguments.
 */
import { ParticipatedRecordKind } from '#/proto/gen/peltra/participant_pb';
import type { ClubWorld } from './clubs.ts';
import { hours } from './time.ts';

/** Something that a participant did and that a club should know. */
export interface ParticipatedRecord {
  id: string;
  clubId: string;
  personId: string;
  kind: ParticipatedRecordKind;
  campaignTitle: string;
  campaignCover: string;
  /** In fen. */
  price: number;
  ticketCount: number;
  reason: string;
  createdAt: number;
  isRead: boolean;
}

/**
 * The age is in hours. The list runs from newest to oldest, and the position decides the picture,
 * the person and whether the record is read.
 */
const events = [
  {
    kind: ParticipatedRecordKind.C_APPLY_REFUND,
    reason: '临时要加班，去不了了，抱歉',
    title: '九溪烟树 · 轻徒步 8 公里',
    theme: 'hiking',
    price: 6800,
    age: 1.2,
  },
  {
    kind: ParticipatedRecordKind.C_PAID,
    reason: '',
    title: '老和山到北高峰 · 看日落',
    theme: 'peak',
    price: 4900,
    age: 3,
  },
  {
    kind: ParticipatedRecordKind.C_APPLY_REFUND,
    reason: '脚扭了，医生让休息两周',
    title: '龙井村茶山环线',
    theme: 'tea',
    price: 5800,
    age: 21,
  },
  {
    kind: ParticipatedRecordKind.C_PAID,
    reason: '',
    title: '九溪烟树 · 轻徒步 8 公里',
    theme: 'hiking',
    price: 6800,
    age: 30,
  },
] as const;

/** Only some clubs have news, so that both a full and an empty list can be seen. */
const clubsWithNews = ['c101', 'c103', 'c104'];

export function createParticipatedRecords(
  { clubMembers }: ClubWorld,
  now: number,
): ParticipatedRecord[] {
  return clubsWithNews.flatMap((clubId) => {
    // Skips the club's first four members, so event 0 belongs to the fifth and event 3 to the
    // eighth. In a smaller club the person's id becomes empty.
    const members = clubMembers.filter((member) => member.clubId === clubId).slice(4);
    // The first two events are unread, for example r-c101-0 and r-c101-1.
    return events.map((event, index) => ({
      id: `r-${clubId}-${index}`,
      clubId,
      personId: members[index]?.personId ?? '',
      kind: event.kind,
      campaignTitle: event.title,
      campaignCover: `/pictures/cover/${event.theme}-${index}.webp`,
      price: event.price,
      ticketCount: 1,
      reason: event.reason,
      createdAt: now - hours(event.age),
      isRead: index > 1,
    }));
  });
}
