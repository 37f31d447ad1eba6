/*
 * Shows who invites to which route, and lets the visitor join with a phone number. The token from
 * the address identifies the invitation in both requests. The join form appears only after the
 * team has loaded; a refused invitation leaves just the reason in the status.
 */
import { ask } from './ask.js';
import { offerAfterLogin } from './phoneLogin.js';

/** The page of an invitation to a team. */

const find = (selector) => document.querySelector(selector);
const token = new URLSearchParams(location.search).get('token') ?? '';

const showCount = (count) => {
  find('#members').textContent = `队伍里有 ${count} 个人`;
};

async function showTeam() {
  const { inviter, avatar, route, picture, memberCount } = await ask('team-invitation', { token });
  find('#inviter').textContent = `${inviter}邀请你一起走`;
  find('#avatar').src = avatar;
  find('#avatar').hidden = !avatar;
  find('#picture').src = picture;
  find('#route').textContent = route;
  showCount(memberCount);
  find('#status').textContent = '队友会在地图上看到你';
  find('#team').hidden = false;
  find('#join').hidden = false;
}

offerAfterLogin(find('#join'), find('#status'), async (login) => {
  // The answer carries the new number of members, so the team needn't be loaded again.
  const { nickname, memberCount } = await ask('accepted-team-invitation', { token, ...login });
  showCount(memberCount);
  find('#map').hidden = false;
  return `${nickname}，你已经在队伍里了`;
});
try {
  await showTeam();
} catch (error) {
  find('#status').textContent = error.message;
}
