/*
 * Turns names into sized drawings of pets and things. drawPet splits a seed into a pet and a
 * picture, finds both in tables and runs the picture's draw function; the functions made by
 * drawThing look up finished markup instead. An unknown name gives undefined. On both ways
 * defineTones comes last, because it finds the colours by searching the complete markup.
 */
import type { Frame } from '../index.ts';
import { mixColors } from '../svg.ts';
import { drawFigure, petFrame, type Species } from './figure.ts';
import { drawPlace, placeFrame } from './places.ts';
import {
  animate,
  hide,
  hideWhole,
  pack,
  portray,
  posterFrame,
  showHead,
  stick,
  visit,
} from './portraits.ts';
import { boulder } from './species/boulder.ts';
import { kitefox } from './species/kitefox.ts';
import { lotusotter } from './species/lotusotter.ts';
import { moonheron } from './species/moonheron.ts';
import { mossdeer } from './species/mossdeer.ts';
import { mudmole } from './species/mudmole.ts';
import { persimmon } from './species/persimmon.ts';
import { teapuff } from './species/teapuff.ts';
import { captureItems, chests, coinPiles, elements, foods, thingFrame } from './things.ts';

/**
 * The keys are the first part of a seed, so they can't contain a hyphen. They also select the
 * friend and the place, so a new pet needs an entry in those tables too.
 */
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

/** The visitor in the poster of each pet. */
const friends: Record<string, Species> = {
  mossdeer: teapuff,
  kitefox: persimmon,
  teapuff: mudmole,
  persimmon: kitefox,
  lotusotter: moonheron,
  boulder: mossdeer,
  mudmole: boulder,
  moonheron: lotusotter,
};

/** Defines a gradient with light and shadow for each colour that the drawing uses. */
function defineTones(drawing: string): string {
  // Matches the references that tone writes, which need six characters after the t: a short colour
  // such as #fff would get no gradient. The set prevents repeated ids when many shapes share a
  // colour.
  const colors = new Set(Array.from(drawing.matchAll(/url\(#t(\w{6})\)/g), ([, color]) => color));
  // The code goes into the id unchanged, since ids are case-sensitive and must equal the
  // reference.
  const tones = [...colors].map((code) => {
    const color = `#${code}`;
    const light = mixColors(color, '#FFFFFF', 0.22);
    const shade = mixColors(color, '#6A3A6A', 0.2);
    return `<radialGradient id="t${code}" cx=".42" cy=".36" r=".72"><stop stop-color="${light}"/><stop offset=".5" stop-color="${color}"/><stop offset=".8" stop-color="${color}"/><stop offset=".9" stop-color="${shade}"/></radialGradient>`;
  });
  return `<defs>${tones.join('')}</defs>${drawing}`;
}

/**
 * Each entry joins a frame with the function that fills it. Calls such as portray('normal') run
 * once, when the module loads, and return that function. The name is passed along for pictures
 * that look up a place or a friend.
 */
const assets: Record<string, Frame & { draw(species: Species, name: string): string }> = {
  portraitNormal: { ...petFrame, draw: portray('normal') },
  portraitSad: { ...petFrame, draw: portray('sad') },
  portraitHappy: { ...petFrame, draw: portray('happy') },
  animatedPortrait: { ...petFrame, draw: animate('normal') },
  sadAnimatedPortrait: { ...petFrame, draw: animate('sad') },
  happyAnimatedPortrait: { ...petFrame, draw: animate('happy') },
  pictureOnMap: { ...petFrame, draw: stick },
  pictureInIdle: { ...petFrame, draw: animate('happy') },
  pictureWhenWear: { ...petFrame, draw: pack },
  largeSilhouettePicture: { ...petFrame, draw: hideWhole },
  avatar: { ...thingFrame, draw: showHead((species) => drawFigure(species, 'normal')) },
  silhouettePicture: { ...thingFrame, draw: showHead(hide) },
  backgroundOfAnimatedPortrait: { ...placeFrame, draw: (_, name) => drawPlace(name) },
  backgroundPoster: {
    ...posterFrame,
    // A pet without an entry among the friends is visited by teapuff.
    draw: (species, name) => visit(species, friends[name] ?? teapuff, name),
  },
};

/** The names of all pictures of a pet, as in its messages. */
export const petPictures: readonly string[] = Object.keys(assets);

/**
 * The markup starts with its own gradient definitions, followed by the shapes that refer to them.
 */
export interface Drawing extends Frame {
  drawing: string;
}

/** The seed is like "mossdeer-happyAnimatedPortrait". */
export function drawPet(seed: string): Drawing | undefined {
  // A missing part becomes an empty string, which is no key and so ends in undefined. Anything
  // after a second hyphen is ignored.
  const [name = '', assetName = ''] = seed.split('-');
  // Checks own keys because a plain lookup of a name like "constructor" would find an inherited
  // member.
  const species = Object.hasOwn(allSpecies, name) ? allSpecies[name] : undefined;
  const asset = Object.hasOwn(assets, assetName) ? assets[assetName] : undefined;
  if (!species || !asset) return undefined;
  const { width, height, draw } = asset;
  return { width, height, drawing: defineTones(draw(species, name)) };
}

/**
 * Takes the table first and returns the lookup for it, so all things share one frame and the same
 * treatment of unknown names.
 */
const drawThing = (things: Record<string, string>) => (name: string) =>
  Object.hasOwn(things, name)
    ? { ...thingFrame, drawing: defineTones(things[name] as string) }
    : undefined;

export const drawFood = drawThing(foods);
export const drawElement = drawThing(elements);
export const drawCoins = drawThing(coinPiles);
export const drawChest = drawThing(chests);
export const drawCaptureItem = drawThing(captureItems);
