/*
 * Two browser pages play two phones of a sandbox team, an organiser and a member, and check what
 * each sees of the other on the map. Each phone gets a made walk and opens the map tab, and from
 * then on its position changes without further input. The first journey builds the team through
 * the screens, with an invitation sent in a WeChat frame. The second builds it with service calls
 * before the phones log in, so it can concentrate on when a teammate appears and disappears.
 */
import type { Page } from '@playwright/test';
import { TeamService } from '#/proto/gen/team_pb';
import { clientOf, logIn as enterSandbox } from '../sandbox/testClient.ts';
import { drawLegs } from '../sandbox/walker/madeWalk.ts';
import { expect, test } from './journey.ts';
import { logIn, member, organiser, showTab } from './steps.ts';
import { carryAlong, declineMaps, useFirstRoute } from './walk.ts';

test.use({
  permissions: ['geolocation', 'accelerometer', 'gyroscope'],
  // Somebody who leaves the team on another phone may still ask for its members here.
  expectedErrors: /status of 403/,
});

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/**
 * The exact match keeps longer messages that contain the name, such as the one about a changed
 * route, from counting as the person. Because of `first`, a hidden check passes when no such text
 * is left.
 */
const face = (page: Page, name: string) =>
  page.getByRole('main').getByText(name, { exact: true }).first();

/** Walks north, from a point `metres` north of the lake. */
async function openMap(page: Page, metres: number, speed: number): Promise<void> {
  // The first leg is drawn just to find its end, which becomes the start of the real walk. With 40
  // metres, the phone starts 40 metres north of the lake and then has 9000 metres to go.
  const [, start = [0, 0]] = drawLegs([120.14, 30.2489], [[0, metres]]);
  await carryAlong(page, { line: drawLegs(start, [[0, 9000]]), speed });
  await showTab(page, '路线');
}

test('two people who walk near each other see each other move, and form a team', async ({
  page,
  context,
  openPhone,
  sandbox,
}) => {
  test.slow();
  const friend = await openPhone(organiser);
  await friend.context().grantPermissions(['geolocation']);
  // The organiser starts 40 metres ahead and walks at twice the member's speed, so the gap keeps
  // growing and the face has to move on the member's map.
  await openMap(friend, 40, 2);
  await useFirstRoute(friend);
  await button(friend, '邀请队友').click();
  await button(friend, '取消').click();
  await button(friend, 'GO!').click();
  await logIn(page, member);
  await openMap(page, 0, 1);
  await useFirstRoute(page);
  await button(page, 'GO!').click();

  await expect(face(page, '陈屿')).toBeVisible();
  await expect(face(friend, '林小满')).toBeVisible();
  // Screen coordinates grow downwards, so somebody walking away to the north gets a smaller `y`.
  // Ten pixels are required, so that a tiny shift doesn't count as walking.
  const findPlace = async () => (await face(page, '陈屿').boundingBox())?.y;
  const before = (await findPlace()) ?? 0;
  await expect.poll(findPlace).toBeLessThan(before - 10);

  await button(friend, '邀请队友').click();
  await button(friend, '微信').click();
  const weChat = friend.frameLocator('iframe[title="微信"]');
  await weChat.getByRole('button', { name: '林小满' }).click();
  await weChat.getByRole('button', { name: '发送' }).click();
  const link = weChat.getByRole('link', { name: '看看林小满收到的邀请' });
  const invitation = await context.newPage();
  await invitation.goto((await link.getAttribute('href')) ?? '');
  await expect(invitation.getByText('陈屿邀请你一起走')).toBeVisible();
  await invitation.getByLabel('手机号').fill(member);
  await invitation.getByLabel('验证码').fill('1234');
  await button(invitation, '加入队伍').click();
  await expect(invitation.getByText('林小满，你已经在队伍里了')).toBeVisible();
  await invitation.close();

  await page.getByRole('main').getByRole('button', { name: '路线', exact: true }).click();
  await page.goBack();
  await expect(button(page, '邀请队友')).toBeVisible();
  // The route is changed through a separate session of the organiser, not on the friend's screen.
  // The member's open page has to learn of it without a reload.
  const { sessionId } = await enterSandbox(sandbox.url, organiser);
  const teams = clientOf(sandbox.url, TeamService, sessionId);
  await teams.callUpdateTeamRoute({ routeId: 'jiuxi' });
  await expect(page.getByText('陈屿已将共享切换为')).toBeVisible();
  await expect(page.getByText('[九溪十八涧')).toBeVisible();
});

test('a teammate is seen without a workout, until they hide or leave the team', async ({
  page,
  openPhone,
  sandbox,
}) => {
  test.slow();
  const enter = async (cellphone: string) =>
    clientOf(sandbox.url, TeamService, (await enterSandbox(sandbox.url, cellphone)).sessionId);
  const [founder, mate] = [await enter(organiser), await enter(member)];
  const { team } = await founder.callCreateTeam({ routeId: 'jiuxi' });
  const { invitationToken } = await founder.callCreateInvitation({ teamId: team?.id ?? '' });
  const answer = { token: invitationToken, cellphone: member, smsCode: '1234' };
  await page.request.post('/pages/accepted-team-invitation', { data: JSON.stringify(answer) });

  const friend = await openPhone(organiser);
  await friend.context().grantPermissions(['geolocation']);
  await openMap(friend, 0, 1);
  await logIn(page, member);
  // Both walk north at the same speed, so they stay about 5 kilometres apart, unlike the 40 metres
  // at the start of the first journey.
  await openMap(page, 5000, 1);
  for (const phone of [friend, page]) {
    await declineMaps(phone);
    // Nobody picks a route on these phones: the one in use comes from the team.
    await expect(phone.getByText('正在使用')).toBeVisible();
  }
  await expect(face(friend, '林小满')).toBeVisible();
  const sharing = page.getByRole('switch', { name: '共享位置' });
  await sharing.click();
  await expect(face(friend, '林小满')).toBeHidden();
  await sharing.click();
  await expect(face(friend, '林小满')).toBeVisible();
  // Creating a second team takes the member out of the first one, so the face disappears although
  // sharing is on again.
  await mate.callCreateTeam({ routeId: 'yunqi' });
  await expect(face(friend, '林小满')).toBeHidden();
});
