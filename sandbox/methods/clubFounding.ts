import { ClubStuffRole } from '#/proto/gen/club_stuff_role_pb';
import { ClubMemberState } from '#/proto/gen/peltra/club_member_pb';
import { ClubStatus } from '#/proto/gen/peltra/club_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { implement } from '../rpc.ts';

export const clubFoundingMethods = implement(PeltraService, {
  /** A club for somebody who wants to publish a campaign and has none to do so; one for each person. */
  presetClub({ regionCode }, { database, person }) {
    const id = `club-of-${person.id}`;
    if (!database.clubs.get(id)) {
      const now = Date.now();
      database.clubs.put({
        id,
        name: `${person.nickname}的俱乐部`,
        sign: '',
        themes: [],
        cityCode: regionCode || '330100',
        logo: person.avatar,
        background: '/pictures/landscape/hiking-day.webp',
        cellphone: person.cellphone,
        weixinId: '',
        joinNeedsApproval: false,
        foundedAt: now,
        professionalUntil: 0,
        isProfessionalGift: false,
        campaignCount: 0,
        participantCount: 0,
      });
      const membership = { clubId: id, personId: person.id };
      const role = ClubStuffRole.BOSS;
      database.clubStaff.put({ id: `${id}-${person.id}`, ...membership, role });
      const joined = { state: ClubMemberState.JOINED, reason: '', changedAt: now };
      database.clubMembers.put({ id: `m-${id}-${person.id}`, ...membership, ...joined });
    }
    return { clubId: id, clubStatus: ClubStatus.PRE_SET };
  },
});
