import type { Frame } from './land.ts';
import { drawScene } from './scene.ts';

/** A scene that fades towards the left, where text lies on it. */
export function drawSkin(seed: string, frame: Frame): string {
  return `<defs><linearGradient id="fade"><stop offset=".15" stop-color="#fff" stop-opacity="0"/><stop offset="1" stop-color="#fff" stop-opacity=".7"/></linearGradient><mask id="soft"><rect width="${frame.width}" height="${frame.height}" fill="url(#fade)"/></mask></defs><g mask="url(#soft)">${drawScene(seed, frame, false)}</g>`;
}
