import { maxVoiceSeconds } from '#/platform/chat/readContent';
import { playHaptic } from '#/platform/haptics/haptics';
import { sharedPlayer } from '#/platform/player/sharedPlayer';
import { recordVoice, type VoiceRecording } from '#/platform/recorder/voiceRecorder';
import { showTextToast } from '#/widgets/toast/toasts';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import { barCount, drawWaveform } from './waveform';

/** `toRelease`: the finger has moved up, and releasing it discards the clip. */
type VoiceRecordState = 'init' | 'recording' | 'toRelease' | 'released';

export interface VoiceClip {
  file: File;
  seconds: number;
}

const cancelWay = 40;
const progressMs = 50;
const silence: readonly number[] = Array(barCount).fill(0);

/** Records one clip. The first event that ends the recording counts, later ones do nothing. */
export class VoiceRecorderModel extends BaseViewModel {
  state: VoiceRecordState = 'init';
  seconds = 0;
  bars = silence;
  private press: Press | undefined;

  constructor(private readonly send: (clip: VoiceClip) => unknown) {
    super();
  }

  async startVoiceRecording(): Promise<void> {
    if (this.press || this.isDisposed) return;
    const press = new Press();
    this.press = press;
    this.seconds = 0;
    this.bars = silence;
    this.setState('recording');
    playHaptic('vibrate');
    // Stop the playback, or the microphone would record it.
    sharedPlayer.release();
    try {
      await press.begin(() => this.showProgress(press));
    } catch (error) {
      console.debug('no recording:', error);
      if (this.press !== press) return;
      this.release();
      showTextToast('麦克风现在用不了');
    }
  }

  /** Both arguments are distances from the top of the screen. */
  updateVoiceRecordGesture(finger: number, button: number): void {
    if (this.press) this.setState(button - finger >= cancelWay ? 'toRelease' : 'recording');
  }

  /** Call when the finger is released, or when the maximum length is reached. */
  async finishVoiceRecording(): Promise<void> {
    if (this.state === 'toRelease') return this.cancelVoiceRecording();
    const press = this.release();
    if (!press) return;
    const seconds = press.countSeconds();
    const file = await press.end();
    if (press.isWaiting) showTextToast('麦克风还没打开，请再按一次');
    else if (seconds < 1) showTextToast('录音时间不能少于1秒');
    else if (file?.size) this.send({ file, seconds });
  }

  async cancelVoiceRecording(): Promise<void> {
    await this.release()?.end();
  }

  override dispose(): void {
    this.cancelVoiceRecording();
    super.dispose();
  }

  private release(): Press | undefined {
    const { press } = this;
    this.press = undefined;
    if (press) this.setState('released');
    return press;
  }

  private setState(state: VoiceRecordState): void {
    if (state === this.state) return;
    this.state = state;
    this.notify();
  }

  private showProgress(press: Press): void {
    const seconds = press.countSeconds();
    const bars = press.readBars();
    if (bars) this.bars = bars;
    if (bars || seconds !== this.seconds) this.notify();
    this.seconds = seconds;
    if (seconds >= maxVoiceSeconds) this.finishVoiceRecording();
  }
}

/** One press. If the finger is released before the microphone has opened, the microphone closes at once. */
class Press {
  private readonly pressedAt = performance.now();
  private recording: VoiceRecording | undefined;
  private startTime = 0;
  private levels: number[] = [];
  private timer: ReturnType<typeof setInterval> | undefined;
  private hasEnded = false;

  async begin(onProgress: () => void): Promise<void> {
    const recording = await recordVoice();
    if (this.hasEnded) {
      await recording.stop();
      return;
    }
    this.recording = recording;
    this.startTime = performance.now();
    this.timer = setInterval(onProgress, progressMs);
  }

  async end(): Promise<File | undefined> {
    this.hasEnded = true;
    clearInterval(this.timer);
    return this.recording?.stop();
  }

  /** Pressed for a while, but the phone still asks for the microphone. */
  get isWaiting(): boolean {
    return !this.recording && performance.now() - this.pressedAt > 1000;
  }

  /** Never more than the maximum: timers may run late. */
  countSeconds(): number {
    if (!this.recording) return 0;
    const seconds = Math.floor((performance.now() - this.startTime) / 1000);
    return Math.min(maxVoiceSeconds, seconds);
  }

  /** Undefined until there are enough new levels. */
  readBars(): number[] | undefined {
    if (this.levels.length < barCount) {
      this.levels.push(this.recording?.readLevel() ?? 0);
      return undefined;
    }
    const bars = drawWaveform(this.levels);
    this.levels = [];
    return bars;
  }
}
