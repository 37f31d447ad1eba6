/*
 * Pins down the two pure rules behind the recorder's buttons: the answer that each command gets in
 * each status, and the pause after which a second touch counts again.
 */
import { expect, it } from 'vitest';
import { isStrayTouch, type RecordingStatus, refuseCommand } from './recordingStatus';

const notStarted = '不允许暂停未开始的活动';
const notPaused = '不允许继续未暂停的活动';

it.each<[RecordingStatus, begin: unknown, pause: unknown, resume: unknown, stop: unknown]>([
  ['none', '活动状态错误', notStarted, notPaused, '活动不存在'],
  ['readying', undefined, notStarted, notPaused, '活动状态不对'],
  ['ongoing', '活动状态错误', undefined, notPaused, '活动状态不对'],
  ['suspend', '活动状态错误', notStarted, undefined, undefined],
])('tells why a command is refused while the status is %s', (status, ...answers) => {
  // The order must match the columns of the table, because the four answers are compared as one
  // array.
  const commands = ['begin', 'pause', 'resume', 'stop'] as const;
  expect(commands.map((command) => refuseCommand(command, status))).toEqual(answers);
});

// The limit itself counts as a real touch: 1300 - 1000 is 300, which isn't below 300.
it.each<[name: string, touchedAt: number, lastTouchAt: number | undefined, isStray: boolean]>([
  ['the first touch', 50, undefined, false],
  ['a wet finger', 1100, 1000, true],
  ['the next button, once it rests', 1300, 1000, false],
])('tells stray touches from others: %s', (_, touchedAt, lastTouchAt, isStray) => {
  expect(isStrayTouch(touchedAt, lastTouchAt)).toBe(isStray);
});
