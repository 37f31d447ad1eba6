/*
 * Sends a photo, a video and a voice message from one phone, then opens the same chat on a second
 * phone and plays the last of them. The friend arrives only after everything is sent, so the
 * messages come from the stored chat. They are sent one by one, because the friend's list is
 * checked by position from the end.
 */
import { newFinger } from './finger.ts';
import { expect, test } from './journey.ts';
import { recordVideo, takePhoto } from './media.ts';
import { logIn, member, organiser } from './steps.ts';
import { wholeBrowser } from './wholeBrowser.ts';

test.use({ permissions: ['microphone'], launchOptions: wholeBrowser });

test('a photo, a video and a voice message reach a friend', async ({ page, openPhone }) => {
  test.slow();
  await logIn(page, organiser);
  // The id of a chat names the other person, so the two phones open the same chat under different
  // ids.
  await page.goto('/chat_room?convID=c2c_im-u1002&convName=friend');
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap();
  const send = async (name: string, file: string) => {
    const chooser = page.waitForEvent('filechooser');
    await tap(name);
    await (await chooser).setFiles(file);
  };
  await tap('更多');
  await send('照片', await takePhoto(page, 1600, 1200));
  await send('视频', await recordVideo(page, 320, 180));
  await expect(page.getByRole('button', { name: '播放视频' })).toBeVisible();

  await tap('语音');
  // The button moves down while the panel below it closes.
  const talk = await page.getByRole('button', { name: '按住 说话' }).elementHandle();
  await talk?.waitForElementState('stable');
  const box = await talk?.boundingBox();
  const finger = await newFinger(page);
  await finger.press([(box?.x ?? 0) + 40, (box?.y ?? 0) + 18]);
  // Two seconds of sound leave time to see the button for stopping before the playback ends.
  await expect(page.getByText('00:02')).toBeVisible();
  await finger.lift();
  await expect(page.getByRole('button', { name: /播放语音/ })).toBeVisible();

  const friend = await openPhone(member);
  await friend.goto('/chat_room?convID=c2c_im-u1001&convName=friend');
  const messages = friend.getByRole('main').getByRole('listitem');
  await expect(messages.last().getByRole('button', { name: /播放语音/ })).toBeVisible();
  await expect(messages.nth(-2).getByRole('button', { name: '播放视频' })).toBeVisible();
  await expect(messages.nth(-3).getByRole('button', { name: '查看图片' })).toBeVisible();

  await messages
    .last()
    .getByRole('button', { name: /播放语音/ })
    .click();
  await expect(messages.last().getByRole('button', { name: /停止语音/ })).toBeVisible();
  // Nobody presses stop, so the button turns back only when the playback ends by itself.
  await expect(messages.last().getByRole('button', { name: /播放语音/ })).toBeVisible();
  await expect(friend.getByText('没有播放成功')).toHaveCount(0);
});
