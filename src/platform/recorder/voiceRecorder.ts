/**
 * In order of preference: every phone can play the first one. Firefox can't record it, and its default doesn't play on
 * iPhones.
 */
const types = ['audio/mp4', 'audio/webm;codecs=opus'];
/** Enough for speech. */
const bitsPerSecond = 32_000;
/** The level that counts as silence. */
const silentDecibels = -60;

/** Keeps the microphone open until `stop`. */
export interface VoiceRecording {
  /** The current volume, from 0 to 1. */
  readLevel(): number;
  /** The file type depends on the browser. */
  stop(): Promise<File>;
}

/** Rejects without a microphone or without the permission. */
export async function recordVoice(): Promise<VoiceRecording> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
  const context = new AudioContext();
  function release() {
    for (const track of stream.getTracks()) track.stop();
    context.close();
  }

  try {
    const readLevel = measureLevel(context, stream);
    const recorder = new MediaRecorder(stream, {
      mimeType: types.find((type) => MediaRecorder.isTypeSupported(type)),
      audioBitsPerSecond: bitsPerSecond,
    });
    // The recorder also stops by itself, when another app takes the microphone.
    const recorded = new Promise<Blob>((resolve) => {
      recorder.addEventListener('dataavailable', ({ data }) => resolve(data), { once: true });
    });
    recorder.start();
    return {
      readLevel,
      async stop() {
        if (recorder.state !== 'inactive') recorder.stop();
        release();
        const sound = await recorded;
        return new File([sound], 'voice', { type: sound.type });
      },
    };
  } catch (error) {
    release();
    throw error;
  }
}

function measureLevel(context: AudioContext, stream: MediaStream): () => number {
  const analyser = context.createAnalyser();
  context.createMediaStreamSource(stream).connect(analyser);
  const samples = new Float32Array(analyser.fftSize);
  return () => {
    analyser.getFloatTimeDomainData(samples);
    const loudness = Math.hypot(...samples) / Math.sqrt(samples.length);
    return Math.max(0, 1 - (20 * Math.log10(loudness)) / silentDecibels);
  };
}
