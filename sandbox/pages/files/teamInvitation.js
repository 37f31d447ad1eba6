/** What somebody sees who is invited to walk along with a team. */

const find = (selector) => document.querySelector(selector);
const token = new URLSearchParams(location.search).get('token') ?? '';

async function ask(name, values) {
  const body = JSON.stringify({ token, ...values });
  const response = await fetch(`/pages/${name}`, { method: 'POST', body });
  const answer = await response.json();
  if (!response.ok) throw new Error(answer.msg);
  return answer;
}

const showCount = (count) => {
  find('#members').textContent = `队伍里有 ${count} 个人`;
};

async function showTeam() {
  const { inviter, avatar, route, picture, memberCount } = await ask('team-invitation');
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

async function join(event) {
  event.preventDefault();
  const button = find('#join button');
  button.disabled = true;
  try {
    const { nickname, memberCount } = await ask('accepted-team-invitation', {
      cellphone: find('#cellphone').value,
      smsCode: find('#code').value,
    });
    find('#status').textContent = `${nickname}，你已经在队伍里了`;
    showCount(memberCount);
    find('#join').hidden = true;
    find('#map').hidden = false;
  } catch (error) {
    find('#status').textContent = error.message;
    button.disabled = false;
  }
}

find('#join').addEventListener('submit', join);
try {
  await showTeam();
} catch (error) {
  find('#status').textContent = error.message;
}
