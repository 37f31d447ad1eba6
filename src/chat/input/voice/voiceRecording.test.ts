/*
 * Tests the recorder model, the hint and the waveform on a fake clock, with the microphone, the
 * haptics and the toasts mocked. Most tests press through `speak`, let time pass, end the press
 * and then check what reached `send`, how often the microphone was stopped and which toast
 * appeared. The model is new for each test, while the mocks are shared and are set up again before
 * each one.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { recordVoice, type VoiceRecording } from '#/platform/recorder/voiceRecorder';
import { showTextToast } from '#/widgets/toast/toasts';
import { describeRecording } from './describeRecording';
import { VoiceRecorderModel } from './VoiceRecorderModel';
import { drawWaveform } from './waveform';

vi.mock('#/platform/recorder/voiceRecorder');
vi.mock('#/platform/haptics/haptics');
vi.mock('#/widgets/toast/toasts');

const file = new File(['sound'], 'voice');
const recording = { readLevel: () => 0.5, stop: vi.fn(async () => file) } satisfies VoiceRecording;
const send = vi.fn();
let model: VoiceRecorderModel;

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  // Set before each test, because some tests below replace it with a promise that stays open, and
  // clearing the calls alone need not undo that.
  vi.mocked(recordVoice).mockResolvedValue(recording);
  model = new VoiceRecorderModel(send);
});
afterEach(() => vi.useRealTimers());

/**
 * The start isn't awaited: a microphone that never opens would block the test. Advancing the clock
 * asynchronously also lets the promise of the microphone settle, so that the progress timer can
 * start.
 */
async function speak(milliseconds: number): Promise<void> {
  model.startVoiceRecording();
  await vi.advanceTimersByTimeAsync(milliseconds);
}

it('sends whole seconds, and says when there is not even one', async () => {
  // Seconds are rounded down: 1900 ms count as 1, and the 900 ms below as 0, which is too short to
  // send.
  await speak(1900);
  await model.finishVoiceRecording();
  expect(send).toHaveBeenCalledExactlyOnceWith({ file, seconds: 1 });
  await speak(900);
  await model.finishVoiceRecording();
  expect(send).toHaveBeenCalledOnce();
  expect(showTextToast).toHaveBeenCalledExactlyOnceWith('录音时间不能少于1秒');
  expect(recording.stop).toHaveBeenCalledTimes(2);
});

it('stops after a minute, and only once', async () => {
  await speak(59_900);
  expect(send).not.toHaveBeenCalled();
  // On the way the progress timer reaches 60 seconds and finishes the recording by itself. The
  // gesture and the release after it find no press, so the state stays 'released'.
  await vi.advanceTimersByTimeAsync(5000);
  model.updateVoiceRecordGesture(0, 700);
  await model.finishVoiceRecording();
  expect(send).toHaveBeenCalledExactlyOnceWith({ file, seconds: 60 });
  expect(model.state).toBe('released');
});

// The limit is 40: 700 - 660.1 = 39.9 still records, 700 - 660 = 40 discards.
it.each([
  [660.1, 'recording', 1],
  [660, 'toRelease', 0],
])('a finger at %d of a button at 700 is in state %s', async (finger, state, clips) => {
  await speak(3000);
  model.updateVoiceRecordGesture(finger, 700);
  expect(model.state).toBe(state);
  await model.finishVoiceRecording();
  expect(send).toHaveBeenCalledTimes(clips);
  expect(recording.stop).toHaveBeenCalledOnce();
});

it.each(['finishVoiceRecording', 'cancelVoiceRecording', 'dispose'] as const)(
  'gives back a microphone that comes after %s',
  async (end) => {
    // Keeps the resolver, so that the test can open the microphone after the press has ended.
    let open = (_: VoiceRecording) => {};
    vi.mocked(recordVoice).mockReturnValue(new Promise((resolve) => (open = resolve)));
    await speak(300);
    await model[end]();
    open(recording);
    await vi.advanceTimersByTimeAsync(70_000);
    expect(recording.stop).toHaveBeenCalledOnce();
    expect(send).not.toHaveBeenCalled();
  },
);

it('says after a long press that the microphone was not open yet', async () => {
  vi.mocked(recordVoice).mockReturnValue(new Promise(() => {}));
  // Longer than the 1000 ms after which a press without a microphone counts as waiting. The clip
  // has 0 seconds as well, but waiting is checked first, so this toast wins over the one for short
  // clips.
  await speak(1900);
  await model.finishVoiceRecording();
  expect(showTextToast).toHaveBeenCalledExactlyOnceWith('麦克风还没打开，请再按一次');
});

it('reports a missing microphone, and retries at the next press', async () => {
  // Fails one time only: the second press gets the recording from `beforeEach`.
  vi.mocked(recordVoice).mockRejectedValueOnce(new Error('in use'));
  await speak(10);
  expect(model.state).toBe('released');
  expect(showTextToast).toHaveBeenCalledWith('麦克风现在用不了');
  await speak(2000);
  await model.finishVoiceRecording();
  expect(send).toHaveBeenCalledOnce();
});

// At 49 seconds 11 are left, and the hint still follows the finger. From 50 on, with 10 left, the
// countdown replaces it, even while the finger is in the cancel zone.
it.each([
  [0, false, '松开发送，上滑取消'],
  [49, true, '松开手指，取消发送'],
  [50, false, '10”后将停止录音'],
  [59, true, '1”后将停止录音'],
])('after %i seconds, sliding up %s, the hint is %s', (seconds, willCancel, hint) => {
  expect(describeRecording(seconds, willCancel)).toBe(hint);
});

// The first 0.6 is the loudest and becomes 0.95. The second is halved to 0.3, as the factor is at
// least 0.5, and 0.4 becomes 0.2. The level 0.1 is below 0.2 and is replaced by 0.25 / 2.5 = 0.1.
it('draws the loudest moment highest, and silence not quite flat', () => {
  const random = () => 0.25;
  expect(drawWaveform([0.1, 0.6, 0.6, 0.4], random)).toEqual([0.1, 0.95, 0.3, 0.2]);
});
