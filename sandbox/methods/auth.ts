/*
 * Logs people in and out, links their Weixin accounts and deactivates them. A request for a code
 * stores a challenge whose ID goes to the client; `login` and `deactivate` redeem it through
 * `passChallenge`, each with its own type. A login creates a session, and the session's ID is the
 * token of later calls. `loginIm` adds a chat signature to that session, and `logout` removes it.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { AuthService, SmsVerificationType } from '#/proto/gen/peltra/auth_pb';
import { ApiError, type Call } from '../call.ts';
import { imIdOf } from '../chat/sides.ts';
import { changeTeam } from '../live/events.ts';
import { implement } from '../rpc.ts';
import { isOver } from '../rules/campaigns.ts';
import { leaveAllGroups } from '../rules/chat.ts';
import { forgetPerson, listClubsRunAlone } from '../rules/clubs.ts';
import { hasOpenSums } from '../rules/merchants.ts';
import { forgetKeeper } from '../rules/pets.ts';
import { leaveTeam } from '../rules/teams.ts';
import type { SmsChallenge } from '../world/accounts.ts';
import type { WorldDatabase } from '../world/index.ts';
import { newPerson, type Person } from '../world/people.ts';
import { hours } from '../world/time.ts';
import { describeSelf } from './profiles.ts';

/** No text messages are sent: this code is valid for every number. */
export const smsCode = '1234';
/**
 * A twelfth of an hour is five minutes.
 */
const smsCodeLifetime = hours(1 / 12);

/**
 * 24 random bytes become 32 characters that need no escaping in a URL.
 */
const newSecret = () => randomBytes(24).toString('base64url');

const findByCellphone = (cellphone: string, { people }: WorldDatabase) =>
  people.find((person) => person.cellphone === cellphone);

/**
 * The ID has the first eight hex digits of a UUID, as in `u-1b9d6bcd`.
 */
const welcome = (cellphone: string, { people }: WorldDatabase): Person =>
  people.put(newPerson(`u-${randomUUID().slice(0, 8)}`, cellphone));

/** Log-in for the product's own web pages. An unknown number creates an account. */
export function recognise(cellphone: string, code: string, database: WorldDatabase): Person {
  // Both checks come before the lookup, so a malformed number or a wrong code never creates an
  // account.
  checkCellphone(cellphone);
  if (code !== smsCode) throw new ApiError(400, 'SMS_CODE_WRONG', '验证码错误，请重新输入');
  return findByCellphone(cellphone, database) ?? welcome(cellphone, database);
}

function checkCellphone(cellphone: string): void {
  // The anchors matter: without them, a longer text that contains 11 digits would pass.
  if (!/^\d{11}$/.test(cellphone)) {
    throw new ApiError(400, 'INVALID_CELLPHONE', '请输入正确的 11 位手机号');
  }
}

export const authMethods = implement(AuthService, {
  getSMSVerificationCode({ cellphone, type }, { database }) {
    checkCellphone(cellphone);
    const now = Date.now();
    // Each request clears the expired challenges of all numbers, so they don't pile up.
    for (const old of database.smsChallenges.filter((challenge) => challenge.expiresAt < now)) {
      database.smsChallenges.remove(old.id);
    }
    // Earlier challenges for the same number stay valid until they are used or expire.
    const challenge = database.smsChallenges.put({
      id: newSecret(),
      cellphone,
      type,
      code: smsCode,
      expiresAt: now + smsCodeLifetime,
    });
    return { challengeToken: challenge.id };
  },

  login({ choice }, call) {
    if (choice.case !== 'sms') {
      throw new ApiError(400, 'UNSUPPORTED_LOGIN', '目前只支持短信验证码登录');
    }
    // The number comes from the stored challenge, not from the login request, so it is the one
    // that the code was requested for.
    const { cellphone } = passChallenge(choice.value, SmsVerificationType.REGISTER_LOGIN, call);
    // Kept apart from `person`, because `isNewUser` has to tell whether the account existed before
    // this call.
    const known = findByCellphone(cellphone, call.database);
    const person = known ?? welcome(cellphone, call.database);
    const session = call.database.sessions.put({
      id: newSecret(),
      personId: person.id,
      chatSignature: '',
    });
    return {
      profile: describeSelf(person, call),
      sessionId: session.id,
      isNewUser: !known,
      newPostDefaultCellphone: cellphone,
      bindWeixin: Boolean(person.weixin),
      weixinNickname: person.weixin?.nickname,
      bindweixinInfo: describeWeixin(person, call),
      hasAvatar: person.avatar !== '',
    };
  },

  loginIm(_, call) {
    const session = call.database.sessions.get(call.token);
    // A session that has a signature keeps it, so calling this again gives the same answer.
    const chatSignature = session?.chatSignature || newSecret();
    call.database.sessions.put({ id: call.token, personId: call.person.id, chatSignature });
    return { imUserId: imIdOf(call.person.id), userSig: chatSignature };
  },

  // Ends this session only. The person's other sessions go on.
  logout(_, { database, token }) {
    database.sessions.remove(token);
    return {};
  },

  // All checks come before the first change, so a refusal leaves the account as it was.
  deactivate({ challengeToken, verifyCode }, call) {
    const { database, person } = call;
    const challenge = database.smsChallenges.get(challengeToken);
    // An unknown challenge gets past this line and is refused by `passChallenge` below.
    if (challenge && challenge.cellphone !== person.cellphone) {
      throw new ApiError(400, 'ANOTHER_CELLPHONE', '这不是当前账号的手机号');
    }
    const clubIds = listClubsRunAlone(database, person.id);
    if (database.posts.find((post) => clubIds.includes(post.clubId) && !isOver(post))) {
      throw new ApiError(409, 'CAMPAIGNS_OPEN', '俱乐部还有没结束的活动，请先取消');
    }
    if (clubIds.some((id) => hasOpenSums(database, id, Date.now()))) {
      throw new ApiError(
        409,
        'SUMS_OPEN',
        '俱乐部的钱还没结清：收入到账并提现、退款处理完，就能注销了',
      );
    }
    // Last of the checks, because it uses up the code. Someone who is refused for open campaigns
    // or sums can still use the same code afterwards, until it expires.
    passChallenge({ challengeToken, verifyCode }, SmsVerificationType.DEACTIVATION, call);
    // Includes the session of this call, so its token ends as well.
    for (const session of database.sessions.filter(({ personId }) => personId === person.id)) {
      database.sessions.remove(session.id);
    }
    forgetPerson(database, person.id);
    forgetKeeper(database, person.id);
    changeTeam(database, person.id, () => leaveTeam(database, person.id));
    leaveAllGroups(database, person.id, Date.now());
    // The record stays under its ID, so that other data can still refer to it, but it loses the
    // number. A later login with that number creates a new account.
    database.people.put({ ...newPerson(person.id, ''), deactivated: true });
    return {};
  },

  bindWeixin({ code }, call) {
    const { people, weixinCodes } = call.database;
    const account = weixinCodes.get(code);
    // A code that nobody has used counts as the caller's own. The same person can therefore repeat
    // the call with it, while anyone else is refused.
    const { usedBy = call.person.id } = account ?? {};
    if (!account || account.expiresAt < Date.now() || usedBy !== call.person.id) {
      throw new ApiError(400, 'WEIXIN_REFUSED', '微信授权失败，请重试');
    }
    weixinCodes.put({ ...account, usedBy });
    const { nickname, avatar } = account;
    // The updated person is used for the answer, since `call.person` still has the old state.
    const person = people.put({ ...call.person, weixin: { nickname, avatar } });
    return { bindweixinInfo: describeWeixin(person, call) };
  },

  unbindWeixin(_, { database, person }) {
    database.people.put({ ...person, weixin: undefined });
    return {};
  },

  confirmQRLogin({ peltraUrl }, { database, person }) {
    // `new URL` throws on text that isn't a URL, so that is tested first.
    const token = URL.canParse(peltraUrl) ? new URL(peltraUrl).searchParams.get('token') : null;
    const ticket = database.qrTickets.get(token ?? '');
    // People confirm again when they got no answer.
    const isTaken = ticket?.confirmedBy && ticket.confirmedBy !== person.id;
    if (!ticket || isTaken || ticket.expiresAt < Date.now()) {
      throw new ApiError(400, 'QR_CODE_EXPIRED', '二维码已失效，请刷新网页后重新扫描');
    }
    database.qrTickets.put({ ...ticket, confirmedBy: person.id });
    return {};
  },
});

/** A code can be used once. A wrong try doesn't end it. */
function passChallenge(
  answer: { challengeToken: string; verifyCode: string },
  type: SmsVerificationType,
  { database }: Call,
): SmsChallenge {
  const challenge = database.smsChallenges.get(answer.challengeToken);
  // An unknown challenge has no type and is refused here, too. The comparison also stops a login
  // code from deactivating an account.
  if (challenge?.type !== type || challenge.expiresAt < Date.now()) {
    throw new ApiError(400, 'SMS_CODE_EXPIRED', '验证码已过期，请重新获取');
  }
  if (answer.verifyCode !== challenge.code) {
    throw new ApiError(400, 'SMS_CODE_WRONG', '验证码错误，请重新输入');
  }
  database.smsChallenges.remove(challenge.id);
  return challenge;
}

/**
 * Without a linked account, the nickname and avatar are undefined and no link is made.
 */
function describeWeixin({ weixin }: Person, call: Call) {
  return {
    bindWeixin: Boolean(weixin),
    weixinNickname: weixin?.nickname,
    weixinAvatar: weixin && call.link(weixin.avatar),
  };
}
