import type { Color } from '#/proto/gen/types_pb';
import { AnswerCache } from '#/widgets/viewModel/AnswerCache';

/** The average colour of a picture by its address, darkened for white text. */
export const coverColors = new AnswerCache(async (url) => {
  const response = await fetch(`${url}?x-oss-process=image/average-hue`);
  const { RGB } = (await response.json()) as { RGB: string };
  return darkenForWhiteText(RGB.replace('0x', ''));
});

/** The maximum luminance of a background that gives white text a contrast of 4.5:1. */
const maxLuminance = 1.05 / 4.5 - 0.05;

/** Takes `rrggbb` and returns `#rrggbb` with the same hue. */
export function darkenForWhiteText(color: string): string {
  const channels = (color.match(/[\da-f]{2}/gi) ?? []).map((digits) => Number.parseInt(digits, 16));
  const lights = channels.map(toLinearLight);
  const [red = 0, green = 0, blue = 0] = lights;
  const luminance = 0.2126 * red + 0.7152 * green + 0.0722 * blue;
  if (luminance <= maxLuminance) return toHex(channels);
  return toHex(lights.map((one) => toChannel((one * maxLuminance) / luminance)));
}

/** Converts an sRGB channel (0 to 255) to linear light (0 to 1). */
function toLinearLight(channel: number): number {
  const share = channel / 255;
  return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
}

function toChannel(light: number): number {
  const share = light <= 0.0031308 ? light * 12.92 : 1.055 * light ** (1 / 2.4) - 0.055;
  return Math.floor(share * 255);
}

/** Opaque if `alpha` is not set. */
export const toCssColor = ({ red, green, blue, alpha = 1 }: Color): string =>
  toHex([red, green, blue, alpha].map((share) => Math.round(share * 255)));

const toHex = (channels: readonly number[]): string =>
  `#${channels.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`;
