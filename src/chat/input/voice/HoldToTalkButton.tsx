/*
 * Turns the pointer events of one button into calls on a recorder model: down starts a recording,
 * moves switch between sending and discarding, up finishes, and a cancelled pointer discards. The
 * model hands a finished clip to `sendClip`, which repeats the sending for as long as the user
 * agrees. The overlay exists just in the two states in which the finger is down, and gets its
 * numbers from the model.
 */
import { type PointerEvent, useEffect } from 'react';
import { usePageVisibility } from '#/navigation/pageHooks';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import type { SendMessage } from '../sendMessage';
import { type VoiceClip, VoiceRecorderModel } from './VoiceRecorderModel';
import { VoiceRecordOverlay } from './VoiceRecordOverlay';
import styles from './voice.module.css';

/** Records while it is pressed and the chat is in front. */
export function HoldToTalkButton({ send }: { send: SendMessage }) {
  const model = usePageViewModel(() => new VoiceRecorderModel((clip) => sendClip(clip, send)));
  const isVisible = usePageVisibility();
  const isPressed = model.state === 'recording' || model.state === 'toRelease';

  useEffect(() => {
    // Hiding the page discards the clip. Without a press, as on the first render, the model has
    // nothing to release and the call does nothing.
    if (!isVisible) model.cancelVoiceRecording();
  }, [isVisible, model]);

  function press({ isPrimary, button, currentTarget, pointerId }: PointerEvent) {
    if (!isPrimary || button !== 0) return;
    // With the capture, moves and the release still reach the button after the pointer has slid
    // off it. Sliding up to cancel depends on this.
    currentTarget.setPointerCapture(pointerId);
    model.startVoiceRecording();
  }

  function move({ isPrimary, clientY, currentTarget }: PointerEvent) {
    // Measured at each move, in the same viewport coordinates as `clientY`. With the top at 700, a
    // finger at 660 is 40 above it, enough to discard.
    const { top } = currentTarget.getBoundingClientRect();
    if (isPrimary) model.updateVoiceRecordGesture(clientY, top);
  }

  return (
    <>
      <button
        type="button"
        className={styles.talk}
        data-pressed={isPressed}
        onPointerDown={press}
        onPointerMove={move}
        onPointerUp={({ isPrimary }) => isPrimary && model.finishVoiceRecording()}
        onPointerCancel={({ isPrimary }) => isPrimary && model.cancelVoiceRecording()}
        // The menu of a long press would cancel the pointer.
        onContextMenu={(event) => event.preventDefault()}
      >
        按住 说话
      </button>
      {isPressed && (
        <div className={styles.overPage}>
          <VoiceRecordOverlay
            seconds={model.seconds}
            bars={model.bars}
            willCancel={model.state === 'toRelease'}
          />
        </div>
      )}
    </>
  );
}

/** The clip exists nowhere else: retry until it is sent or the user gives it up. */
async function sendClip(clip: VoiceClip, send: SendMessage): Promise<void> {
  while (!(await send({ kind: 'audio', ...clip }))) {
    // Each answer other than 'right' ends the loop, and the clip is lost.
    if ((await showConfirmDialog('是否重新发送该消息')) !== 'right') return;
  }
}
