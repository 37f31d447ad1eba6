import { createHash, randomUUID } from 'node:crypto';
import { mkdir, readFile, rename, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import sharp from 'sharp';
import type { Reply } from '../reply.ts';
import { drawBanner } from './banner.ts';
import { drawEditions } from './editions.ts';
import { drawFace } from './face.ts';
import { drawInsuranceClaim, drawInsurancePlan } from './insurance.ts';
import {
  type Drawing,
  drawCaptureItem,
  drawChest,
  drawCoins,
  drawElement,
  drawFood,
  drawPet,
} from './pets/index.ts';
import { drawScene } from './scene.ts';
import { drawSkin, drawSkinColor } from './skin.ts';
import { drawBrandName, drawClubLogo, drawProfessionalBadge, drawTag } from './symbols.ts';
import { drawLine } from './walk.ts';

export interface Frame {
  width: number;
  height: number;
}

interface PictureKind extends Frame {
  draw(seed: string, frame: Frame): string;
}

const kinds: Record<string, PictureKind> = {
  face: { width: 200, height: 200, draw: drawFace },
  club: { width: 200, height: 200, draw: drawClubLogo },
  brand: { width: 350, height: 100, draw: drawBrandName },
  tag: { width: 200, height: 200, draw: drawTag },
  badge: { width: 108, height: 48, draw: drawProfessionalBadge },
  cover: { width: 800, height: 600, draw: drawScene },
  landscape: { width: 800, height: 500, draw: drawScene },
  banner: { width: 1053, height: 192, draw: drawBanner },
  skin: { width: 702, height: 112, draw: (seed, frame) => drawSkin(seed, frame, 'card') },
  skincard: { width: 702, height: 336, draw: drawSkinColor },
  skinwide: { width: 750, height: 144, draw: (seed, frame) => drawSkin(seed, frame, 'photo') },
  track: { width: 750, height: 300, draw: drawLine },
  walk: { width: 300, height: 300, draw: drawLine },
  splash: { width: 750, height: 1334, draw: drawScene },
  // Unusual sizes: a panorama and a long screenshot.
  panorama: { width: 1800, height: 400, draw: drawScene },
  scroll: { width: 300, height: 1500, draw: drawScene },
  plan: { width: 750, height: 438, draw: drawInsurancePlan },
  editions: { width: 750, height: 1540, draw: drawEditions },
  claim: { width: 592, height: 918, draw: drawInsuranceClaim },
};

/** Pictures with their own size, which exist only for some names. */
const drawers: Record<string, (name: string) => Drawing | undefined> = {
  pet: drawPet,
  food: drawFood,
  element: drawElement,
  coins: drawCoins,
  chest: drawChest,
  capture: drawCaptureItem,
};

const drawings = new Map<string, Drawing | undefined>();

/** Cached: pages request the same pictures again and again. */
function takeDrawing(kindName: string, seed: string): Drawing | undefined {
  const key = `${kindName}/${seed}`;
  if (!drawings.has(key)) drawings.set(key, draw(kindName, seed));
  return drawings.get(key);
}

function draw(kindName: string, seed: string): Drawing | undefined {
  if (Object.hasOwn(drawers, kindName)) return drawers[kindName]?.(seed);
  const kind = Object.hasOwn(kinds, kindName) ? kinds[kindName] : undefined;
  return kind && { width: kind.width, height: kind.height, drawing: kind.draw(seed, kind) };
}

const photoFolder = join(import.meta.dirname, '../../node_modules/.cache/peltra-photos');

/**
 * Returns the drawing as a bitmap, since browsers draw an SVG again while a list scrolls. The bitmaps are stored on
 * disk, because all sandboxes need the same ones. The name is the hash of the drawing, so a changed drawing gets a new
 * file.
 */
async function takePhoto(svg: string): Promise<Uint8Array> {
  const file = join(photoFolder, `${createHash('sha1').update(svg).digest('hex')}.webp`);
  const stored = await readFile(file).catch(() => undefined);
  if (stored) return stored;
  // More effort takes twice as long for the same size.
  const photo = await sharp(Buffer.from(svg)).webp({ quality: 82, effort: 2 }).toBuffer();
  // Another sandbox must not read half a file.
  const unfinished = `${file}.${randomUUID()}`;
  await mkdir(photoFolder, { recursive: true });
  await writeFile(unfinished, photo);
  await rename(unfinished, file);
  return photo;
}

/** `file` is a seed with ".svg" for a drawing or ".webp" for a photo. The same name always gives the same picture. */
export async function drawPicture(
  kindName: string,
  file: string,
  shownWidth: number,
): Promise<Reply | undefined> {
  const [, seed, form] = /^([\w-]{1,60})\.(svg|webp)$/.exec(file) ?? [];
  const picture = seed && takeDrawing(kindName, seed);
  if (!picture) return undefined;
  const width = shownWidth > 0 ? Math.min(Math.round(shownWidth), 1500) : picture.width;
  const height = Math.round((width * picture.height) / picture.width);
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${picture.width} ${picture.height}">${picture.drawing}</svg>`;
  const isPhoto = form === 'webp';
  return {
    status: 200,
    headers: {
      'Content-Type': isPhoto ? 'image/webp' : 'image/svg+xml; charset=utf-8',
      'Cache-Control': 'public, max-age=86400',
    },
    body: isPhoto ? await takePhoto(svg) : svg,
  };
}
