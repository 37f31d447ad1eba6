import { maxVoiceSeconds } from '#/platform/chat/readContent';

const warningSeconds = 10;

/** The hint above the button: how to send or cancel, and the remaining time near the end. */
export function describeRecording(seconds: number, willCancel: boolean): string {
  const left = maxVoiceSeconds - seconds;
  if (left <= warningSeconds) return `${left}”后将停止录音`;
  return willCancel ? '松开手指，取消发送' : '松开发送，上滑取消';
}
