import type { Reply } from '../reply.ts';
import { drawBanner } from './banner.ts';
import { drawFace } from './face.ts';
import { drawScene } from './scene.ts';
import { drawSkin } from './skin.ts';
import { drawClubLogo, drawProfessionalBadge, drawTag } from './symbols.ts';

interface PictureKind {
  width: number;
  height: number;
  draw(seed: string, frame: { width: number; height: number }): string;
}

const kinds: Record<string, PictureKind> = {
  face: { width: 200, height: 200, draw: drawFace },
  club: { width: 200, height: 200, draw: drawClubLogo },
  tag: { width: 200, height: 200, draw: drawTag },
  badge: { width: 108, height: 48, draw: drawProfessionalBadge },
  cover: { width: 800, height: 600, draw: (seed, frame) => drawScene(seed, frame, true) },
  landscape: { width: 800, height: 500, draw: (seed, frame) => drawScene(seed, frame, false) },
  banner: { width: 1053, height: 192, draw: drawBanner },
  skin: { width: 702, height: 112, draw: drawSkin },
  skinwide: { width: 750, height: 214, draw: drawSkin },
  splash: { width: 750, height: 1334, draw: (seed, frame) => drawScene(seed, frame, true) },
};

/** `file` is the seed with ".svg" behind it: the same name always gives the same picture. */
export function drawPicture(kindName: string, file: string, shownWidth: number): Reply | undefined {
  const kind = Object.hasOwn(kinds, kindName) ? kinds[kindName] : undefined;
  const seed = /^([\w-]{1,60})\.svg$/.exec(file)?.[1];
  if (!kind || !seed) return undefined;
  const width = shownWidth > 0 ? Math.min(Math.round(shownWidth), 4000) : kind.width;
  const height = Math.round((width * kind.height) / kind.width);
  return {
    status: 200,
    headers: {
      'Content-Type': 'image/svg+xml; charset=utf-8',
      'Cache-Control': 'public, max-age=86400',
    },
    body: `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${kind.width} ${kind.height}">${kind.draw(seed, kind)}</svg>`,
  };
}
