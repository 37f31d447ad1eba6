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

const photos = new Map<string, Promise<Uint8Array>>();

/** Cached as bitmaps, since drawing an SVG again makes lists slow to scroll. */
function takePhoto(address: string, svg: string): Promise<Uint8Array> {
  const photo = photos.get(address) ?? sharp(Buffer.from(svg)).webp({ quality: 82 }).toBuffer();
  photos.set(address, photo);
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
    body: isPhoto ? await takePhoto(`${kindName}/${file}/${width}`, svg) : svg,
  };
}
