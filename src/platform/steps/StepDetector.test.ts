import { expect, it } from 'vitest';
import { StepDetector } from './StepDetector';

interface Walk {
  stepsPerSecond: number;
  strength: number;
  noise: number;
  measuresPerSecond?: number;
}

const seconds = 600;

function countSteps({ stepsPerSecond, strength, noise, measuresPerSecond = 60 }: Walk): number {
  const detector = new StepDetector();
  let seed = 7;
  const shake = () => {
    seed = (seed * 48271) % 2147483647;
    return (seed / 2147483647 - 0.5) * 2 * noise;
  };
  let steps = 0;
  for (let index = 0; index < seconds * measuresPerSecond; index += 1) {
    const time = index / measuresPerSecond;
    const phase = 2 * Math.PI * stepsPerSecond * time;
    const swing = Math.sin(phase) + 0.4 * Math.sin(2 * phase + 1);
    const force = 9.81 + strength * swing + shake();
    steps += detector.add(force * 0.3, force * 0.9, force * 0.316, time * 1000);
  }
  return steps;
}

it.each<[string, Walk]>([
  ['a stroll', { stepsPerSecond: 1.5, strength: 1.6, noise: 0.5 }],
  ['a walk', { stepsPerSecond: 1.9, strength: 2.5, noise: 0.9 }],
  ['a run', { stepsPerSecond: 2.8, strength: 8, noise: 2.5 }],
  [
    'a phone that measures slowly',
    { stepsPerSecond: 1.9, strength: 2.5, noise: 0.5, measuresPerSecond: 25 },
  ],
  [
    'a phone that measures often',
    { stepsPerSecond: 1.9, strength: 2.5, noise: 0.9, measuresPerSecond: 100 },
  ],
])('counts the steps of %s', (_, walk) => {
  const truth = walk.stepsPerSecond * seconds;
  expect(Math.abs(countSteps(walk) - truth) / truth).toBeLessThan(0.02);
});

it.each<[string, Walk]>([
  ['on a table', { stepsPerSecond: 0, strength: 0, noise: 0.1 }],
  ['in a car', { stepsPerSecond: 0, strength: 0, noise: 1 }],
])('counts no steps for a phone %s', (_, walk) => {
  expect(countSteps(walk)).toBe(0);
});
