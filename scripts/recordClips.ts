/*
 * Records the sandbox's sound and video clips in a real browser. Each recording function runs
 * inside the page, where it builds a graph of audio nodes, feeds it to a MediaRecorder and returns
 * the result as a data URL, which save decodes and writes to disk. Recording happens in real time,
 * one clip after the other, so the four clips take about 40 seconds.
 */
import { writeFileSync } from 'node:fs';
import { chromium, type Page } from '@playwright/test';
import { drawPicture } from '../sandbox/pictures/index.ts';
import { findChromium } from './chromium.ts';

/**
 * Declares for the type checker what the first evaluate call adds to the page's window. It can't
 * be called from Node.
 */
declare function finish(recorder: MediaRecorder): Promise<string>;

/** Voice messages and a video for the sandbox's people. The voices are synthetic, and only hum. */
const voices = [
  { file: 'voice-short.mp4', seconds: 3, pitch: 210 },
  { file: 'voice-middle.mp4', seconds: 8, pitch: 125 },
  { file: 'voice-long.mp4', seconds: 23, pitch: 180 },
];
const video = {
  file: 'walk.mp4',
  seconds: 6,
  width: 480,
  height: 320,
  picture: 'lakeRide-clip-sunset',
};

/**
 * Without this flag, an AudioContext stays suspended until somebody touches the page, and the
 * clips would be silent.
 */
const browser = await chromium.launch({
  executablePath: findChromium(),
  args: ['--autoplay-policy=no-user-gesture-required'],
});
const page = await browser.newPage();
// Both recordings need this function, and code in the page can't call functions of this file.
await page.evaluate(() => {
  Object.assign(window, {
    async finish(recorder: MediaRecorder): Promise<string> {
      const parts: Blob[] = [];
      const isStopped = new Promise((resolve) => {
        recorder.onstop = resolve;
      });
      // Both handlers must be set before the stop: the recorder then delivers its last data first,
      // and the stop event after it. Once isStopped resolves, the parts are complete.
      recorder.ondataavailable = ({ data }) => parts.push(data);
      recorder.stop();
      await isStopped;
      const reader = new FileReader();
      reader.readAsDataURL(new Blob(parts));
      await new Promise((resolve) => {
        reader.onload = resolve;
      });
      return String(reader.result);
    },
  });
});

for (const { file, seconds, pitch } of voices) save(file, await recordVoice(page, seconds, pitch));
const picture = await drawPicture('landscape', `${video.picture}.svg`, 800);
save(video.file, await recordWalk(page, String(picture?.body)));
await browser.close();

function save(file: string, dataUrl: string): void {
  // The blob has no type, so the only comma of the URL is the one before the base64 content. A
  // type with codecs such as "vp9,opus" would add another.
  const [, content = ''] = dataUrl.split(',');
  writeFileSync(`sandbox/chat/clips/${file}`, Buffer.from(content, 'base64'));
}

/** Makes syllables without words: a buzz through two filters that form a vowel. */
function recordVoice(page: Page, seconds: number, pitch: number): Promise<string> {
  return page.evaluate(
    async ({ seconds, pitch }) => {
      const context = new AudioContext();
      const buzz = new OscillatorNode(context, { type: 'sawtooth', frequency: pitch });
      // Starts silent. The loop below opens and closes it for each syllable.
      const loudness = new GainNode(context, { gain: 0 });
      const target = context.createMediaStreamDestination();
      // Two frequencies in Hz for each vowel, one for each of the two filters.
      const vowels = [
        [730, 1090],
        [270, 2290],
        [300, 870],
        [530, 1840],
        [570, 840],
      ] as const;
      const tones = [0, 1].map(
        () => new BiquadFilterNode(context, { type: 'bandpass', frequency: 700, Q: 6 }),
      );
      for (const tone of tones) buzz.connect(tone).connect(loudness);
      loudness.connect(target);
      // The short delay keeps the first changes in the future, while the loop schedules the whole
      // clip at once.
      const start = context.currentTime + 0.1;
      // The last syllable starts more than 0.4 s before the end and lasts 0.25 s at most, so it
      // isn't cut off.
      for (let at = 0, syllable = 0; at < seconds - 0.4; syllable++) {
        // The lengths repeat after five syllables: 0.13, 0.19, 0.25, 0.16 and 0.22 s. Without
        // random numbers, each run gives the same rhythm.
        const length = 0.13 + ((syllable * 7) % 5) * 0.03;
        // Steps of three through five vowels reach all of them, in the order 0, 3, 1, 4, 2.
        const vowel = vowels[(syllable * 3) % vowels.length] ?? [700, 1100];
        tones.forEach((tone, index) => {
          tone.frequency.setTargetAtTime(vowel[index] ?? 0, start + at, 0.02);
        });
        // The pitch swings by 18% and also sinks by 2% with each syllable. After nine syllables it
        // jumps back up, together with the longer pause of 0.45 s below, like a new sentence.
        const melody = 1 + 0.18 * Math.sin(syllable * 0.9) - (syllable % 9) * 0.02;
        buzz.frequency.setTargetAtTime(pitch * melody, start + at, 0.04);
        // Approaches the loudness gradually, as a sudden jump would click.
        loudness.gain.setTargetAtTime(0.9, start + at, 0.015);
        loudness.gain.setTargetAtTime(0, start + at + length, 0.03);
        at += length + (syllable % 9 === 8 ? 0.45 : 0.07);
      }
      buzz.start(start);
      const options = { mimeType: 'audio/mp4;codecs=opus', audioBitsPerSecond: 20_000 };
      const recorder = new MediaRecorder(target.stream, options);
      recorder.start();
      await new Promise((resolve) => setTimeout(resolve, seconds * 1000));
      return finish(recorder);
    },
    { seconds, pitch },
  );
}

/** A video that moves along a picture, with the sound of wind. */
function recordWalk(page: Page, svg: string): Promise<string> {
  return page.evaluate(
    async ({ svg, seconds, width, height }) => {
      const image = new Image();
      image.src = `data:image/svg+xml,${encodeURIComponent(svg)}`;
      await image.decode();
      const canvas = Object.assign(document.createElement('canvas'), { width, height });
      const drawing = canvas.getContext('2d') as CanvasRenderingContext2D;

      const context = new AudioContext();
      const noise = context.createBuffer(1, context.sampleRate * seconds, context.sampleRate);
      noise.getChannelData(0).forEach((_, index, samples) => {
        samples[index] = Math.random() * 2 - 1;
      });
      const wind = new AudioBufferSourceNode(context, { buffer: noise });
      const soft = new BiquadFilterNode(context, { type: 'lowpass', frequency: 420 });
      const target = context.createMediaStreamDestination();
      wind
        .connect(soft)
        .connect(new GainNode(context, { gain: 0.25 }))
        .connect(target);
      wind.start();

      const stream = new MediaStream([
        ...canvas.captureStream(24).getTracks(),
        ...target.stream.getTracks(),
      ]);
      const recorder = new MediaRecorder(stream, {
        mimeType: 'video/mp4;codecs=vp9,opus',
        videoBitsPerSecond: 220_000,
        audioBitsPerSecond: 16_000,
      });
      recorder.start();
      const begin = performance.now();
      // The position follows the clock and not the number of frames, so a slow computer drops
      // frames but still finishes in time.
      for (let passed = 0; passed < seconds; passed = (performance.now() - begin) / 1000) {
        // The picture is 1.25 times as high as the canvas and grows to about 1.37 times in six
        // seconds, like something that comes closer.
        const scale = (height / image.height) * (1.25 + passed * 0.02);
        // Moves the picture down by up to 3 pixels and back, as steps would.
        const step = Math.abs(Math.sin(passed * 5)) * 3;
        // Runs from 0 to the part of the picture that doesn't fit, so its right edge never enters
        // the canvas.
        const left = (passed / seconds) * (image.width * scale - width);
        const top = height - image.height * scale + step;
        drawing.drawImage(image, -left, top, image.width * scale, image.height * scale);
        await new Promise(requestAnimationFrame);
      }
      return finish(recorder);
    },
    { ...video, svg },
  );
}
