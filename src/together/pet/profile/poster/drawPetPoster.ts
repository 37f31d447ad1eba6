/*
 * Paints the poster of a pet on a canvas, layer by layer, with fixed coordinates. The pictures
 * come in already loaded, and a missing one is skipped while the rest is still drawn. Most colours
 * are read from the style variables through one `look` function, which drawPetPoster passes on to
 * its helpers; the colour of the element comes from the pet.
 */
import {
  drawBrand,
  fillBox,
  type Look,
  readLook,
  setFont,
  writeText,
} from '#/widgets/poster/posterCanvas';
import { nameRarity } from '../../shared/PetBadges';
import type { MyPetView } from '../../shared/petViews';

/**
 * The coordinates below count in the units of width and height; nothing here multiplies them by
 * the scale.
 */
export const posterSize = { width: 375, height: 500, scale: 3 };

type Picture = CanvasImageSource | undefined;

interface PetPoster {
  pet: MyPetView;
  ownerNickname: string;
  place: Picture;
  portrait: Picture;
  element: Picture;
  appIcon: Picture;
  foods: { name: string; icon: Picture }[];
}

const margin = 20;
/** The labels stand in this column, to the left of the pet and above the ribbon. */
const columnWidth = 128;
/** The heights of the slanted upper edge at both sides, and the width of its coloured line. */
const ribbon = { left: 396, right: 374, edge: 6 };

export function drawPetPoster(context: CanvasRenderingContext2D, poster: PetPoster): void {
  const look = readLook();
  // The order is the stacking. The portrait ends at y 390 and so overlaps the slanted edge of the
  // ribbon, and the texts come later so that the pet doesn't cover them.
  drawPlace(context, poster);
  drawRibbon(context, poster.pet, look);
  drawPortrait(context, poster, look);
  drawLabels(context, poster, look);
  drawName(context, poster.pet, look);
  drawFoods(context, poster, look);
  drawFriendship(context, poster, look);
}

function drawPlace(context: CanvasRenderingContext2D, { pet, place }: PetPoster): void {
  const { width, height } = posterSize;
  // The colour of the element stays visible where the picture of the place is missing or
  // transparent.
  context.fillStyle = pet.species.elementColor;
  context.fillRect(0, 0, width, height);
  if (place) context.drawImage(place, 0, 0, width, height);
}

function drawRibbon(context: CanvasRenderingContext2D, { species }: MyPetView, look: Look): void {
  const { width, height } = posterSize;
  // The same shape is filled twice. The coloured one starts 6 units higher, at 390 on the left,
  // and the dark one covers it from 396 down, which leaves a coloured line along the edge.
  for (const [color, lift] of [
    [species.elementColor, ribbon.edge],
    [look('--color-ink'), 0],
  ] as const) {
    context.fillStyle = color;
    context.beginPath();
    context.moveTo(0, ribbon.left - lift);
    context.lineTo(width, ribbon.right - lift);
    context.lineTo(width, height);
    context.lineTo(0, height);
    context.fill();
  }
}

/** A light behind the pet separates it from any background. */
function drawPortrait(
  context: CanvasRenderingContext2D,
  { portrait }: PetPoster,
  look: Look,
): void {
  // Both circles are centred on the portrait: 119 + 240 / 2 = 239 and 70 + 320 / 2 = 230. Whoever
  // moves the portrait must move the light too.
  const light = context.createRadialGradient(239, 230, 20, 239, 230, 170);
  light.addColorStop(0, look('--color-page'));
  // The appended "00" makes the colour fully transparent. This needs a variable in the form of six
  // hex digits with a "#".
  light.addColorStop(1, `${look('--color-page')}00`);
  // Saving and restoring keeps the half opacity away from the portrait and all later layers.
  context.save();
  context.globalAlpha = 0.5;
  context.fillStyle = light;
  context.fillRect(0, 60, posterSize.width, 310);
  context.restore();
  if (portrait) context.drawImage(portrait, posterSize.width - 16 - 240, 70, 240, 320);
}

function drawName(context: CanvasRenderingContext2D, { nickname }: MyPetView, look: Look): void {
  const color = context.createLinearGradient(margin, 200, margin + columnWidth, 290);
  color.addColorStop(0, look('--color-marker'));
  color.addColorStop(0.51, look('--color-gold'));
  const outline = { color: 'black', width: 7 };
  const font = { size: 32, weight: 900 };
  // measureText uses the current font, so the font must be set before the name is measured.
  setFont(context, font);
  const isLong = context.measureText(nickname).width > columnWidth;
  const lines = isLong ? halve(nickname) : [nickname];
  for (const [index, line] of lines.entries()) {
    // The last line always stands at 284. Of two lines, the first goes to 284 - 40 = 244, so a
    // long name grows upwards.
    const y = 284 - 40 * (lines.length - 1 - index);
    writeText(context, line, { x: margin, y, ...font, color, outline });
  }
}

function halve(name: string): string[] {
  // Spreading splits by code points, so a surrogate pair isn't cut in two. With an odd count the
  // first line gets the extra letter: five become three and two.
  const letters = [...name];
  const half = Math.ceil(letters.length / 2);
  return [letters.slice(0, half).join(''), letters.slice(half).join('')];
}

function drawFoods(context: CanvasRenderingContext2D, { foods }: PetPoster, look: Look): void {
  const font = { size: 11, weight: 900 };
  const color = look('--color-ink');
  const outline = { color: look('--color-card'), width: 3 };
  let x = margin;
  // The label moves the first food to the right by its own width and a gap of 3. Without foods,
  // nothing is drawn.
  if (foods.length > 0) x += writeText(context, '喜欢', { x, y: 315, ...font, color, outline }) + 3;
  for (const { name, icon } of foods) {
    setFont(context, font);
    const { width } = context.measureText(name);
    context.fillStyle = look('--color-accent');
    // The box begins under the icon at x + 8 and ends at x + width + 25, one unit before the next
    // food. The radius 9 is half the height, which makes the ends round.
    fillBox(context, [x + 8, 302, width + 17, 18], 9);
    if (icon) context.drawImage(icon, x, 301, 20, 20);
    writeText(context, name, { x: x + 20, y: 315, ...font, color });
    x += width + 26;
  }
}

function drawLabels(
  context: CanvasRenderingContext2D,
  { pet, element, appIcon }: PetPoster,
  look: Look,
): void {
  const outline = { color: 'black', width: 4 };
  const brand = { x: margin, y: 20, size: 28, color: look('--color-card'), outline };
  drawBrand(context, appIcon, brand);
  if (element) context.drawImage(element, margin, 340, 36, 36);
  // With right alignment, x is the end of the text: 375 - 20 = 355.
  const right = { x: posterSize.width - margin, align: 'right' } as const;
  const color = look('--color-gold');
  writeText(context, nameRarity(pet.species.rarity), {
    ...right,
    y: 43,
    size: 24,
    weight: 900,
    color,
    outline,
  });
}

function drawFriendship(
  context: CanvasRenderingContext2D,
  { pet, ownerNickname }: PetPoster,
  look: Look,
): void {
  const color = context.createLinearGradient(margin, 0, 300, 0);
  color.addColorStop(0, look('--color-gold'));
  color.addColorStop(0.84, look('--color-accent-on-ink'));
  // Writes words of two sizes in one row. Each starts 6 units after the previous one, and `room`
  // is the space left up to the right margin: 335 for the first word, less for each later one.
  const write = (y: number, words: [text: string, isLarge: boolean][]) => {
    let x = margin;
    for (const [text, isLarge] of words) {
      const font = isLarge ? { size: 24, weight: 900 } : { size: 14 };
      const room = posterSize.width - margin - x;
      x += writeText(context, text, { x, y, ...font, color, room }) + 6;
    }
  };
  // Without a nickname the upper row is left out, and the lower one keeps its place.
  if (ownerNickname) {
    write(438, [
      ['拥有者', false],
      [ownerNickname, true],
    ]);
  }
  write(474, [
    ['相识', false],
    [pet.durationNumber, true],
    [`${pet.durationUnit}  陪伴运动`, false],
    [pet.kilometres, true],
    ['公里', false],
  ]);
}
