import { VoiceRecordOverlay } from '#/chat/input/voice/VoiceRecordOverlay';

const bars = [0.2, 0.4, 0.1, 0.5, 0.3, 0.95, 0.6, 0.2, 0.4, 0.7, 0.1, 0.3, 0.2];

export const examples = {
  'VoiceRecordOverlay, while somebody speaks': (
    <VoiceRecordOverlay seconds={7} bars={bars} willCancel={false} />
  ),
  'VoiceRecordOverlay, about to be dropped': (
    <VoiceRecordOverlay seconds={49} bars={bars} willCancel />
  ),
  'VoiceRecordOverlay, near the end': (
    <VoiceRecordOverlay seconds={50} bars={bars} willCancel={false} />
  ),
};
