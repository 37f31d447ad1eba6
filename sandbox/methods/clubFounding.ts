import { randomBytes } from 'node:crypto';
import { ClubStatus } from '#/proto/gen/peltra/club_pb';
import { PeltraService } from '#/proto/gen/peltra/peltra_pb';
import { ApiError } from '../call.ts';
import { imIdOf } from '../chat/sides.ts';
import { implement } from '../rpc.ts';
import { type SentMessage, send } from '../rules/chat.ts';
import { foundClub, presetClub } from '../rules/clubs.ts';
import type { Club } from '../world/clubs.ts';
import { secretary } from '../world/people.ts';
import { days } from '../world/time.ts';
import { findOwnUpload } from './profiles.ts';

const newClub = (given: Pick<Club, 'id' | 'name' | 'cityCode' | 'logo' | 'cellphone'>): Club => ({
  ...given,
  sign: '',
  themes: [],
  background: '/pictures/landscape/hiking-day.webp',
  weixinId: '',
  joinNeedsApproval: false,
  foundedAt: Date.now(),
  professionalUntil: 0,
  isProfessionalGift: false,
  campaignCount: 0,
  participantCount: 0,
});

export const clubFoundingMethods = implement(PeltraService, {
  /** Prepares a club for a person who wants to publish a campaign and manages none. Idempotent. */
  presetClub({ regionCode }, { database, person }) {
    const id = `club-of-${person.id}`;
    if (!database.clubs.get(id)) {
      const club = newClub({
        id,
        name: `${person.nickname}的俱乐部`,
        cityCode: regionCode || '330100',
        logo: person.avatar,
        // Everybody can read it, and the person hasn't been asked.
        cellphone: '',
      });
      presetClub(database, club, person.id);
    }
    return { clubId: id, clubStatus: ClubStatus.PRE_SET };
  },

  applyClub({ logoId, name, regionCode, cellphone }, call) {
    if (!/^1\d{10}$/.test(cellphone)) {
      throw new ApiError(400, 'BAD_CELLPHONE', '请填写正确的手机号');
    }
    const club = {
      ...newClub({
        id: `c-${randomBytes(6).toString('hex')}`,
        name: name.trim(),
        cityCode: regionCode,
        logo: findOwnUpload(logoId, call).path,
        cellphone,
      }),
      // The gift that the app promises to people who leave the form.
      professionalUntil: Date.now() + days(30),
      isProfessionalGift: true,
    };
    foundClub(call.database, club, call.person.id, Date.now());
    return { clubId: club.id };
  },

  /** Idempotent: the message has a fixed id, so it is stored once. */
  sendMsgBySecretary(_, { database, person }) {
    const message: SentMessage = {
      senderId: secretary.id,
      conversationId: `c2c_${imIdOf(person.id)}`,
      phoneId: `founding-${person.id}`,
      content: { kind: 'txt', text: '创建俱乐部时遇到问题了吗？直接在这里问我就好～' },
    };
    send(database, message, Date.now());
    return {};
  },
});
