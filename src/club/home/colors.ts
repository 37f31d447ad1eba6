import type { Color } from '#/proto/gen/types_pb';
import { AnswerCache } from '#/widgets/viewModel/AnswerCache';

/** By the address of a picture: the colour that goes with it, dark enough for white words. */
export const coverColors = new AnswerCache(async (url) => {
  const response = await fetch(`${url}?x-oss-process=image/average-hue`);
  const { RGB } = (await response.json()) as { RGB: string };
  return darkenForWhiteText(RGB.replace('0x', ''));
});

/** Of the brightest ground on which white has 4.5 times the light. */
const mostLight = 1.05 / 4.5 - 0.05;

/** Takes a colour as `rrggbb`, and gives it back as `#rrggbb` with the same hue. */
export function darkenForWhiteText(color: string): string {
  const channels = (color.match(/[\da-f]{2}/gi) ?? []).map((digits) => Number.parseInt(digits, 16));
  const lights = channels.map(readLight);
  const [red = 0, green = 0, blue = 0] = lights;
  const light = 0.2126 * red + 0.7152 * green + 0.0722 * blue;
  if (light <= mostLight) return toHex(channels);
  return toHex(lights.map((one) => writeLight((one * mostLight) / light)));
}

/** A screen's channels don't count light evenly; this is how sRGB does. */
function readLight(channel: number): number {
  const share = channel / 255;
  return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
}

function writeLight(light: number): number {
  const share = light <= 0.0031308 ? light * 12.92 : 1.055 * light ** (1 / 2.4) - 0.055;
  return Math.floor(share * 255);
}

/** A colour without alpha is opaque. */
export const toCssColor = ({ red, green, blue, alpha = 1 }: Color): string =>
  toHex([red, green, blue, alpha].map((share) => Math.round(share * 255)));

const toHex = (channels: readonly number[]): string =>
  `#${channels.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`;
