/*
 * Turns a seed into a landscape or still life. The seed is searched for a motif first, then for a
 * theme, and last for a light; whatever it does not name is drawn from one generator created from
 * the seed. The chosen motif paints on a stage of 800 by 600 units, which is then scaled to cover
 * the requested frame. The result is an SVG element without a namespace, meant to be nested in a
 * document that declares one.
 */
import { type Random, seededRandom } from '../random.ts';
import { activities, type Theme } from '../world/activities.ts';
import type { Frame } from './index.ts';
import type { Stage } from './land.ts';
import { type Light, lights } from './light.ts';
import { drawCamp, drawCampfire, drawTentView } from './motifs/camp.ts';
import { drawOverlook, drawPath, drawRidge, drawSummit, drawTerraces } from './motifs/hills.ts';
import { drawCliff, drawCourt, drawMatch, drawRide, drawTrack, drawWall } from './motifs/sport.ts';
import { drawBrook, drawWaterfall } from './motifs/streams.ts';
import { stillLifes } from './motifs/things.ts';
import { drawCanal, drawPagoda, drawSkyline } from './motifs/town.ts';
import { drawBoards, drawPaddlers, drawReeds, drawRoad } from './motifs/water.ts';
import { drawForest } from './motifs/woods.ts';
import { round } from './svg.ts';

/**
 * `satisfies` checks each entry but keeps the exact keys, from which `Motif` is derived. The keys
 * are also the words a seed can start with, so renaming one changes the pictures of seeds that use
 * it.
 */
const motifs = {
  path: (stage: Stage) => drawPath(stage, 'walker'),
  pathRun: (stage: Stage) => drawPath(stage, 'runner'),
  ridge: (stage: Stage) => drawRidge(stage, 'hiker'),
  ridgeRun: (stage: Stage) => drawRidge(stage, 'runner'),
  summit: drawSummit,
  overlook: drawOverlook,
  woods: (stage: Stage) => drawForest(stage, 'walker', false),
  bamboo: (stage: Stage) => drawForest(stage, 'walker', true),
  bambooRun: (stage: Stage) => drawForest(stage, 'runner', true),
  terraces: drawTerraces,
  brook: drawBrook,
  waterfall: drawWaterfall,
  paddlers: drawPaddlers,
  boards: drawBoards,
  reeds: drawReeds,
  lakeRide: (stage: Stage) => drawRoad(stage, 'cyclist'),
  lakeRun: (stage: Stage) => drawRoad(stage, 'runner'),
  handlebar: drawRide,
  tents: drawCamp,
  tentView: drawTentView,
  campfire: drawCampfire,
  pagoda: drawPagoda,
  canal: drawCanal,
  skyline: drawSkyline,
  track: drawTrack,
  match: drawMatch,
  court: drawCourt,
  boulderWall: drawWall,
  cliff: drawCliff,
  ...stillLifes,
} satisfies Record<string, (stage: Stage) => string>;

export type Motif = keyof typeof motifs;

const motifNames = Object.keys(motifs) as Motif[];
const themes = activities.map(({ theme }) => theme);

/** Motifs for seeds that only name a theme. */
const motifsOfTheme: Record<Theme, readonly Motif[]> = {
  hiking: ['path', 'woods', 'ridge'],
  peak: ['ridge', 'summit', 'overlook'],
  camping: ['tents', 'campfire', 'tentView'],
  cycling: ['lakeRide', 'handlebar'],
  running: ['skyline', 'lakeRun', 'track'],
  paddle: ['paddlers', 'reeds'],
  badminton: ['match', 'court'],
  climbing: ['cliff', 'boulderWall'],
  trail: ['pathRun', 'bambooRun', 'ridgeRun'],
  citywalk: ['pagoda', 'canal'],
  stream: ['brook', 'waterfall'],
  tea: ['terraces', 'teaTable'],
};

/** The theme at the start of the seed ("paddle-7"), otherwise a random one with a landscape. */
export function themeOfSeed(seed: string, random: Random): Theme {
  // Nothing is drawn from the generator when the seed names a theme, so the two kinds of seeds
  // continue with different random numbers.
  const named = themes.find((theme) => seed.startsWith(theme));
  return named ?? random.pick(['hiking', 'peak', 'camping', 'paddle', 'citywalk', 'tea', 'stream']);
}

/**
 * Evening light is reserved for campfires and tents when the light is picked at random. A light
 * named in the seed ignores this rule.
 */
const isEvening = ({ name }: Light) => name === 'sunset' || name === 'dusk' || name === 'night';

/** The seed may begin with a motif or a theme, and end with a light: "canal-7-night". */
export function drawScene(seed: string, { width, height }: Frame): string {
  // The order of the draws is part of the result: theme, motif, light, sun, then whatever the
  // motif draws. An extra draw in between would change the pictures of existing seeds.
  const random = seededRandom(`scene ${seed}`);
  // The hyphen keeps "path" from matching "pathRun-3". A seed like "paddle-7" matches no motif, so
  // its theme offers "paddlers" and "reeds" to pick from.
  const motif =
    motifNames.find((name) => seed.startsWith(`${name}-`)) ??
    random.pick(motifsOfTheme[themeOfSeed(seed, random)]);
  const light =
    lights.find(({ name }) => seed.endsWith(name)) ??
    random.pick(
      lights.filter((one) => isEvening(one) === (motif === 'campfire' || motif === 'tents')),
    );
  const sun = { x: random.between(270, 560), y: random.between(105, 215) };
  // The larger ratio makes the stage cover the frame. For 500 by 400 it is 0.667, so the stage
  // becomes 533 wide and is shifted left by 16.7; the nested SVG cuts off what sticks out.
  const scale = Math.max(width / 800, height / 600);
  const left = (width - 800 * scale) / 2;
  // In a narrow picture, keep the horizon visible.
  const top = (height - 600 * scale) * 0.56;
  const drawing = motifs[motif]({ random, light, sun });
  return `<svg width="${width}" height="${height}"><g transform="translate(${round(left)} ${round(top)})scale(${scale.toFixed(3)})">${drawing}</g></svg>`;
}
