import type { Frame } from '../index.ts';
import { mixColors, place } from '../svg.ts';
import { drawFigure, type Mood, petFrame, type Species } from './figure.ts';
import { holdPose, letMove } from './motion.ts';
import { drawPlace, placeFrame } from './places.ts';
import { boulder } from './species/boulder.ts';
import { kitefox } from './species/kitefox.ts';
import { lotusotter } from './species/lotusotter.ts';
import { moonheron } from './species/moonheron.ts';
import { mossdeer } from './species/mossdeer.ts';
import { mudmole } from './species/mudmole.ts';
import { persimmon } from './species/persimmon.ts';
import { teapuff } from './species/teapuff.ts';
import { captureItems, chests, coinPiles, elements, foods, thingFrame } from './things.ts';

const allSpecies: Record<string, Species> = {
  mossdeer,
  kitefox,
  teapuff,
  persimmon,
  lotusotter,
  boulder,
  mudmole,
  moonheron,
};

/** Gives the colours of a drawing their light and their shade; each is defined once. */
export function defineTones(drawing: string): string {
  const colors = new Set(Array.from(drawing.matchAll(/url\(#t(\w{6})\)/g), ([, color]) => color));
  const tones = [...colors].map((code) => {
    const color = `#${code}`;
    const light = mixColors(color, '#FFFFFF', 0.22);
    const shade = mixColors(color, '#6A3A6A', 0.2);
    return `<radialGradient id="t${code}" cx=".42" cy=".36" r=".72"><stop stop-color="${light}"/><stop offset=".5" stop-color="${color}"/><stop offset=".8" stop-color="${color}"/><stop offset=".9" stop-color="${shade}"/></radialGradient>`;
  });
  return `<defs>${tones.join('')}</defs>${drawing}`;
}

const stand = (figure: string) => place(5, 13, 0.95, figure);

const shadow = '<ellipse cx="95" cy="251" rx="56" ry="7" fill="#1B2A3A" opacity=".16"/>';

const portray = (mood: Mood) => (species: Species) =>
  holdPose(mood) + shadow + stand(drawFigure(species, mood));
const animate = (mood: Mood) => (species: Species) =>
  letMove(mood) + shadow + stand(drawFigure(species, mood, true));

/** A shape in which only the eyes shine. */
const hide = (species: Species) =>
  `<filter id="dark"><feColorMatrix values="0 0 0 0 .12 0 0 0 0 .2 0 0 0 0 .2 0 0 0 1 0"/></filter><g filter="url(#dark)">${drawFigure(species, 'normal')}</g>`;

const closeUp = (draw: (species: Species) => string) => (species: Species) => {
  const [x, y, size] = species.closeUp;
  return `<svg width="96" height="96" viewBox="${x} ${y} ${size} ${size}">${draw(species)}</svg>`;
};

const assets: Record<string, Frame & { draw(species: Species, name: string): string }> = {
  portraitNormal: { ...petFrame, draw: portray('normal') },
  portraitSad: { ...petFrame, draw: portray('sad') },
  portraitHappy: { ...petFrame, draw: portray('happy') },
  animatedPortrait: { ...petFrame, draw: animate('normal') },
  sadAnimatedPortrait: { ...petFrame, draw: animate('sad') },
  happyAnimatedPortrait: { ...petFrame, draw: animate('happy') },
  pictureOnMap: { ...petFrame, draw: portray('happy') },
  pictureWhenWear: { ...petFrame, draw: portray('happy') },
  largeSilhouettePicture: { ...petFrame, draw: hide },
  avatar: { ...thingFrame, draw: closeUp((species) => drawFigure(species, 'normal')) },
  silhouettePicture: { ...thingFrame, draw: closeUp(hide) },
  backgroundOfAnimatedPortrait: { ...placeFrame, draw: (_, name) => drawPlace(name) },
  backgroundPoster: {
    ...placeFrame,
    draw: (species, name) =>
      holdPose('happy') + drawPlace(name) + place(52, 80, 1.4, drawFigure(species, 'happy')),
  },
};

/** What there is of every pet, called as its messages call it. */
export const petPictures: readonly string[] = Object.keys(assets);

export interface Drawing extends Frame {
  drawing: string;
}

/** `mossdeer-happyAnimatedPortrait` */
export function drawPet(seed: string): Drawing | undefined {
  const [name = '', assetName = ''] = seed.split('-');
  const species = Object.hasOwn(allSpecies, name) ? allSpecies[name] : undefined;
  const asset = Object.hasOwn(assets, assetName) ? assets[assetName] : undefined;
  if (!species || !asset) return undefined;
  const { width, height, draw } = asset;
  return { width, height, drawing: defineTones(draw(species, name)) };
}

const drawThing = (things: Record<string, string>) => (name: string) =>
  Object.hasOwn(things, name)
    ? { ...thingFrame, drawing: defineTones(things[name] as string) }
    : undefined;

export const drawFood = drawThing(foods);
export const drawElement = drawThing(elements);
export const drawCoins = drawThing(coinPiles);
export const drawChest = drawThing(chests);
export const drawCaptureItem = drawThing(captureItems);
