import { mixColors, shape } from '../svg.ts';

export const placeFrame = { width: 375, height: 500 };

const skies: Record<string, [string, string, string]> = {
  mossdeer: ['#8FDCCB', '#E7F7D8', '#5FB57A'],
  kitefox: ['#7FC9F2', '#F3FAF1', '#F2B27A'],
  teapuff: ['#BFEBD6', '#FFF6D2', '#8CCB62'],
  persimmon: ['#FFB98A', '#FFF0C9', '#E39A4A'],
  lotusotter: ['#8FE0E0', '#E3FAF0', '#4FB99A'],
  boulder: ['#B7C4F0', '#FDEFE2', '#8FA37A'],
  mudmole: ['#F7D08A', '#FFF6DC', '#B98A55'],
  moonheron: ['#1B2A5E', '#5A6FB8', '#2A4A78'],
};

export function drawPlace(species: string): string {
  const [top, low, ground] = skies[species] ?? ['#8FDCCB', '#E7F7D8', '#5FB57A'];
  return [
    shape('M0 0H375V500H0z', [top, low]),
    shape('M0 330Q90 270 190 320T375 300V500H0z', mixColors(ground, low, 0.5)),
    shape('M0 390Q190 350 375 390V500H0z', ground),
  ].join('');
}
