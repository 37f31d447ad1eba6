/*
 * Tries the input of a chat on its gallery page: typing, input methods, panels, voice messages and
 * files. Each test opens the chat through `openChat` and starts from the two messages already
 * there, which the counts include. Sent media appear as a line of text with their type and size,
 * so the list shows what was really handed over. Voice and composing need more than clicks, hence
 * the raw touches and the browser session.
 */
import { truncate, writeFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import sharp from 'sharp';
import { newFinger } from './finger.ts';
import { expect, test } from './gallery.ts';
import { recordVideo, takePhoto } from './media.ts';
import { messageField } from './steps.ts';
import { wholeBrowser } from './wholeBrowser.ts';

test.use({ permissions: ['microphone'], launchOptions: wholeBrowser });

const lastMessage = (page: Page) => page.getByRole('listitem').last();
const tap = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).tap();

async function openChat(page: Page): Promise<void> {
  await page.goto('/gallery');
  await page.getByRole('button', { name: /^chatInput/ }).click();
}

test('the text stays until its message is shown, and the keyboard stays open', async ({ page }) => {
  await openChat(page);
  const field = messageField(page);
  await field.tap();
  await field.press('Enter');
  await expect(page.getByText('不可输入空白消息')).toBeVisible();
  // `insertText` goes to whatever has the focus, so it also shows that the field still has it.
  await page.keyboard.insertText('x 不见不散');
  await tap(page, '发送');
  await expect(page.getByText('发送失败')).toBeVisible();
  await expect(field).toHaveValue('x 不见不散');
  await expect(field).toBeFocused();

  await field.fill(' 不见不散 ');
  await tap(page, '发送');
  await expect(lastMessage(page)).toHaveText(' 不见不散 ');
  await expect(field).toHaveValue('');
  await expect(field).toBeFocused();

  // In quick succession, at the same place.
  for (const text of ['好', '嗯']) {
    await page.keyboard.insertText(text);
    await tap(page, '发送');
    await expect(field).toHaveValue('');
  }

  // Press twice while the first message is still being stored.
  await page.keyboard.type('七点');
  // The text 见 is typed while 七点 is on its way and sent with two presses. It must appear once,
  // without 七点 in front of it.
  await field.press('Enter');
  await page.keyboard.type('见');
  await field.press('Enter');
  await field.press('Enter');
  // Typed before the message above is shown, so clearing the field for that message must leave
  // this text alone.
  await page.keyboard.type('还有');
  await expect(lastMessage(page)).toHaveText('见');
  await expect(page.getByRole('listitem')).toHaveText([
    /明天/,
    /地铁/,
    ' 不见不散 ',
    '好',
    '嗯',
    '七点',
    '见',
  ]);
  await expect(field).toHaveValue('还有');

  // The limit counts characters as people see them: 👍 takes two units of a string's `length`, so
  // 500 of them have a length of 1000 and still fit.
  await field.fill('👍'.repeat(500));
  await expect(page.getByText('不能超过500字')).toHaveCount(0);
  await page.keyboard.insertText('好');
  await expect(page.getByText('不能超过500字')).toBeVisible();
  await expect(field).toHaveValue('👍'.repeat(500));
});

test('text that an input method is composing is neither sent nor cut', async ({
  page,
  context,
}) => {
  await openChat(page);
  const field = messageField(page);
  await field.tap();
  const session = await context.newCDPSession(page);
  // Puts the text into the field as unfinished, with the cursor behind it. Each further call
  // replaces the unfinished text.
  const compose = (text: string) =>
    session.send('Input.imeSetComposition', {
      text,
      selectionStart: text.length,
      selectionEnd: text.length,
    });
  await page.keyboard.insertText('山'.repeat(498));
  // With these four letters the field holds 502 characters, over the limit of 500. Cutting now
  // would spoil a word that becomes a single character: 水 replaces all four, which makes 499.
  await compose('shui');
  // Within a composition Enter picks a word, so it must not send the message.
  await field.dispatchEvent('keydown', { key: 'Enter', isComposing: true });
  await expect(field).toHaveValue(`${'山'.repeat(498)}shui`);
  await session.send('Input.insertText', { text: '水' });
  await expect(field).toHaveValue(`${'山'.repeat(498)}水`);
  await expect(page.getByText('不能超过500字')).toHaveCount(0);
  await expect(page.getByRole('listitem')).toHaveCount(2);

  // Many keyboards compose each word until a space follows.
  await field.fill('');
  await compose('ok');
  await tap(page, '发送');
  // The next word begins before the message is shown.
  await compose('hao');
  await expect(lastMessage(page)).toHaveText('ok');
  await session.send('Input.insertText', { text: '好' });
  await expect(field).toHaveValue('好');
  await tap(page, '发送');
  // Begins a word while 好 is being sent, then gives it up. The field must end up empty, without 好
  // coming back.
  await compose('de');
  await expect(lastMessage(page)).toHaveText('好');
  await compose('');
  await expect(field).toHaveValue('');
});

test('a panel closes on back, and returns to the keyboard if it came from there', async ({
  page,
}) => {
  await openChat(page);
  const field = messageField(page);
  const emoji = page.getByRole('region', { name: '全部表情' });
  await tap(page, '表情');
  await tap(page, '😭');
  await expect(field).toHaveValue('😭');
  // One press removes the whole emoji, which is two units long in a string; removing one unit
  // would leave a broken character.
  await tap(page, '删除');
  await expect(field).toHaveValue('');
  await tap(page, '键盘');
  await expect(emoji).toHaveCount(0);
  // The panel was opened without the keyboard, so closing it must not bring one up. Below, the
  // field has the focus first and gets it back.
  await expect(field).not.toBeFocused();

  await field.tap();
  await tap(page, '表情');
  await tap(page, '键盘');
  await expect(field).toBeFocused();
  await tap(page, '更多');
  await expect(page.getByRole('button', { name: '拍摄' })).toBeVisible();
  // The browser's history gets the panel's entry a moment later.
  await expect.poll(() => page.evaluate(() => history.state.pages.length)).toBe(3);
  await page.goBack();
  await expect(page.getByRole('button', { name: '拍摄' })).toHaveCount(0);
  await expect(field).toBeVisible();
});

test('a voice message is sent, cancelled or too short, and the microphone is released', async ({
  page,
}) => {
  // Must come before `openChat`, as the script runs only in pages loaded afterwards. It notes each
  // track that the page gets from the microphone, so the test can later ask whether it was
  // stopped.
  await page.addInitScript(() => {
    const { mediaDevices } = navigator;
    // Bound, because the browser's method refuses to run without its object.
    const open = mediaDevices.getUserMedia.bind(mediaDevices);
    const tracks: MediaStreamTrack[] = [];
    mediaDevices.getUserMedia = async (constraints) => {
      const stream = await open(constraints);
      tracks.push(...stream.getTracks());
      return stream;
    };
    const readTracks = () => tracks.map(({ readyState }) => readyState).join(' ');
    Object.assign(window, { readTracks });
  });
  const readTracks = () =>
    page.evaluate(() => (window as unknown as { readTracks(): string }).readTracks());

  await openChat(page);
  await messageField(page).fill('还没写完');
  await tap(page, '语音');
  await tap(page, '键盘');
  await expect(messageField(page)).toHaveValue('还没写完');
  await tap(page, '语音');
  const talk = page.getByRole('button', { name: '按住 说话' });
  const box = await talk.boundingBox();
  // Touches need coordinates: 40 pixels right and 18 down from the corner of the button.
  const place = [(box?.x ?? 0) + 40, (box?.y ?? 0) + 18] as [number, number];
  const finger = await newFinger(page);

  await finger.press(place);
  await expect(page.getByText('松开发送，上滑取消')).toBeVisible();
  await expect(page.getByText('00:02')).toBeVisible();
  expect(await readTracks()).toBe('live');
  await finger.lift();
  await expect(page.getByText('是否重新发送该消息')).toBeVisible();
  // The recording outlives the question, so the message is sent without speaking again.
  await tap(page, '确定');
  // The finger was lifted after 00:02 was shown, so the length is at least 2; a slow run may make
  // it longer.
  await expect(lastMessage(page)).toHaveText(/^audio audio\/\S+ [2-9]"$/);

  await finger.drag(place, [place[0], place[1] - 90], async () => {
    await expect(page.getByText('松开手指，取消发送')).toBeVisible();
    // Accepts any time but 00:00. The recording has to last a second, or its end could be put down
    // to being too short.
    await expect(page.getByText(/^00:(?!00)/)).toBeVisible();
  });
  await expect(page.getByText(/^00:/)).toHaveCount(0);

  await finger.press(place);
  // Lifted at once, so the recording stays under a second.
  await finger.lift();
  await expect(page.getByText('录音时间不能少于1秒')).toBeVisible();

  await finger.press(place);
  await expect(page.getByText('00:01')).toBeVisible();
  await page.goBack();
  await expect(messageField(page)).toBeVisible();
  await expect(talk).toHaveCount(0);
  // One track for each of the four presses: sent, cancelled, too short and left by going back. All
  // must have ended, or the browser would go on using the microphone.
  await expect.poll(readTracks).toBe('ended ended ended ended');
});

test('pictures and videos are sent one after the other, except those that are too large', async ({
  page,
}) => {
  await openChat(page);
  await tap(page, '更多');
  const pick = async (name: string, files: string[]) => {
    // Wait for the chooser before the tap that opens it, or the event could be missed.
    const chooser = page.waitForEvent('filechooser');
    await tap(page, name);
    await (await chooser).setFiles(files);
  };
  const video = await recordVideo(page, 320, 180);
  const heavy = test.info().outputPath('heavy.mp4');
  await writeFile(heavy, '');
  // Stretches the empty file to 104,857,600 bytes without writing them. That is exactly 100 MB,
  // and already refused.
  await truncate(heavy, 100 * 1024 * 1024);

  const drawing = test.info().outputPath('drawing.png');
  await sharp({ create: { width: 40, height: 30, channels: 3, background: 'green' } }).toFile(
    drawing,
  );

  await pick('照片', [await takePhoto(page, 1600, 1200), drawing]);
  await expect(page.getByRole('listitem')).toHaveCount(4);
  const sent = await page.getByRole('listitem').allTextContents();
  // The first two messages were there before. The photo arrives upright as 1200 × 1600, while the
  // drawing keeps its type and size.
  expect(sent.slice(2)).toEqual(['image image/jpeg 1200 × 1600', 'image image/png 40 × 30']);

  await pick('视频', [heavy, video]);
  await expect(page.getByText('视频文件不能超过100M')).toBeVisible();
  // The file that is too large comes first, and must not hold up the one after it.
  await expect(lastMessage(page)).toHaveText(/^video video\/webm 320 × 180 0"$/);
  // A picture chosen through the button for videos is still sent as a picture.
  await pick('视频', [drawing]);
  await expect(lastMessage(page)).toHaveText('image image/png 40 × 30');
  const noVideo = test.info().outputPath('noVideo.mp4');
  await writeFile(noVideo, 'no video');
  await pick('视频', [noVideo]);
  await expect(page.getByText('这个视频打不开，请换一个')).toBeVisible();
  // Two from the start, two pictures, one video and the drawing again; neither refused file has
  // left a message.
  await expect(page.getByRole('listitem')).toHaveCount(6);
});
