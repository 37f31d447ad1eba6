/** Every phone plays the first. Firefox can't record it, and by itself takes one that iPhones don't play. */
const types = ['audio/mp4', 'audio/webm;codecs=opus'];
/** Enough for speech. */
const bitsPerSecond = 32_000;
/** What is softer counts as silence. */
const silentDecibels = -60;

/** Holds the microphone until `stop`. */
export interface VoiceRecording {
  /** How loud it is at this moment, from 0 to 1. */
  readLevel(): number;
  /** The file has the type that this browser records. */
  stop(): Promise<File>;
}

/** Fails when there is no microphone, or none that the app may use. */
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
    // The recorder also ends by itself, when something else takes the microphone.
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
