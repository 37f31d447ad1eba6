/*
 * Puts a tilted paper ticket with a face on a landscape and returns it as JPEG bytes with the
 * frame size.
 */
import sharp from 'sharp';
import { drawFace } from './face.ts';
import { drawScene } from './scene.ts';

/** The size of pictures on cards in chats. */
const frame = { width: 500, height: 400 };

/** A ticket for a friend, with the face of the sender. */
export async function drawTicketCard(faceSeed: string) {
  // Inside the turned group, the origin is the middle of the ticket, which spans 192 units to
  // either side; the arcs with a radius of 18 cut its notches. The face shrinks from 200 units to
  // 96 and is clipped to a radius of 48, leaving a green rim of 6 around it.
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${frame.width}" height="${frame.height}">
    ${drawScene('ridge-gift-morning', frame)}
    <g transform="translate(250 216) rotate(-6)">
      <path d="M-180-84H180a12 12 0 0 1 12 12V-18a18 18 0 0 0 0 36V72a12 12 0 0 1-12 12H-180a12 12 0 0 1-12-12V18a18 18 0 0 0 0-36V-72a12 12 0 0 1 12-12z" fill="#fff"/>
      <path d="M84-70V70" stroke="#222" stroke-opacity=".25" stroke-width="4" stroke-dasharray="2 12" stroke-linecap="round"/>
      <path d="M-42-34H52M-42-4H30M-42 26H52" stroke="#e0f9f2" stroke-width="14" stroke-linecap="round"/>
      <path d="M112 20l16-34 12 20 8-11 18 25z" fill="#1ffd91" stroke="#222" stroke-width="5" stroke-linejoin="round"/>
      <circle cx="-116" r="54" fill="#1ffd91"/>
      <clipPath id="face"><circle cx="-116" r="48"/></clipPath>
      <g clip-path="url(#face)"><svg x="-164" y="-48" width="96" height="96" viewBox="0 0 200 200">${drawFace(faceSeed)}</svg></g>
    </g>
  </svg>`;
  return { pic: await sharp(Buffer.from(svg)).jpeg({ quality: 84 }).toBuffer(), size: frame };
}
