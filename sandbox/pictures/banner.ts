/*
 * Draws a banner as a scene under a dark shade with two lines of white text. The seed selects the
 * scene and the texts from a fixed table, and a seed without an entry gets a sky skin instead.
 */
import type { Frame } from './index.ts';
import { drawScene } from './scene.ts';
import { drawSkin } from './skin.ts';

const banners: Record<string, { scene: string; title: string; subtitle: string }> = {
  summer: {
    scene: 'summit-sunset',
    title: '这个夏天，你想去哪儿？',
    subtitle: '许一个愿望，做一张海报',
  },
  safety: {
    scene: 'ridge-day',
    title: '出发前，读一读安全公约',
    subtitle: '领队们的经验，三分钟读完',
  },
  beginner: {
    scene: 'paddlers-morning',
    title: '第一次参加活动？',
    subtitle: '从报名到出发，看这里就够了',
  },
};

export function drawBanner(seed: string, frame: Frame): string {
  const banner = banners[seed];
  if (!banner) return drawSkin(seed, frame, 'sky');
  const font = `font-family="PingFang SC, Noto Sans SC, Noto Sans CJK SC, sans-serif" fill="#fff"`;
  // Wider than the frame, so that the scene's middle is beside the text.
  const scene = drawScene(banner.scene, { ...frame, width: frame.width * 1.75 });
  // The shade fades from 62% at the left edge to nothing at three quarters of the width, 790 of
  // 1053, so it darkens the scene mainly behind the text.
  return `${scene}<defs><linearGradient id="shade"><stop stop-color="#12211D" stop-opacity=".62"/><stop offset=".75" stop-color="#12211D" stop-opacity="0"/></linearGradient></defs><rect width="${frame.width}" height="${frame.height}" fill="url(#shade)"/><text x="52" y="94" font-size="46" font-weight="800" ${font}>${banner.title}</text><text x="54" y="146" font-size="32" ${font} opacity=".9">${banner.subtitle}</text>`;
}
