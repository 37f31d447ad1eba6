/*
 * Composes a card as one SVG, with a landscape, a round portrait, a name and rows of text, and has
 * sharp turn it into a JPEG. The caller gets the bytes together with the size of the frame.
 */
import sharp from 'sharp';
import { drawScene } from './scene.ts';

/** The size of pictures on cards in chats. */
const frame = { width: 500, height: 400 };

const escapeText = (text: string) =>
  text.replace(/[&<>]/g, (sign) => `&#${sign.charCodeAt(0)};`).slice(0, 60);

/** Draws a portrait of 200 by 200 units, a name and a description. */
export async function drawProfileCard(
  portrait: string,
  nickname: string,
  lines: readonly string[],
) {
  // Each character counts as 21 units, plus 14 of padding at both ends, so four characters give a
  // width of 112. Even chips start at 26; odd ones end at 474, the same distance from the right
  // edge, so this one would start at 362.
  const chips = lines.map((text, index) => {
    const width = [...text].length * 21 + 28;
    const x = index % 2 === 0 ? 26 : 474 - width;
    return `<g transform="translate(${x} ${196 + index * 39})"><rect width="${width}" height="33" rx="16.5" fill="${index % 2 === 0 ? '#1ffd91' : '#fff'}"/><text x="14" y="24" font-size="20">${escapeText(text)}</text></g>`;
  });
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${frame.width}" height="${frame.height}" font-family="sans-serif" fill="#222">
    ${drawScene('ridge-friends-morning', frame)}
    <circle cx="92" cy="98" r="70" fill="#fff"/>
    <clipPath id="face"><circle cx="92" cy="98" r="64"/></clipPath>
    <g clip-path="url(#face)"><svg x="28" y="34" width="128" height="128" viewBox="0 0 200 200">${portrait}</svg></g>
    <text x="180" y="112" font-size="40" font-weight="bold" stroke="#fff" stroke-width="8" stroke-linejoin="round" paint-order="stroke">${escapeText(nickname)}</text>
    ${chips.join('')}
  </svg>`;
  return { pic: await sharp(Buffer.from(svg)).jpeg({ quality: 84 }).toBuffer(), size: frame };
}
