/*
 * Paints a workout poster onto a canvas, for the still picture as well as for each frame of the
 * video. All measures are in a fixed space of 450 × 800, which a transform stretches to the real
 * canvas. The layers are painted from back to front, and the share decides how much of the track,
 * pets and figures is visible. Nothing is loaded here: pictures arrive ready, and a missing one is
 * left out or replaced by a simpler ground.
 */
import type { ScreenPoint } from '#/platform/map/mapEngine';
import type { ActivitySummary } from '#/proto/gen/together_pb';
import { drawBrand, fillBox, type Look, readLook, writeText } from '#/widgets/poster/posterCanvas';
import { listFigures, toKilometres } from '../shared/workoutTexts';
import { cutWay } from '../track/cutWay';

/** The content of the poster. Positions are in the poster's own pixels. */
export interface WorkoutPoster {
  /** A picture of the map. Undefined without a track. */
  land: CanvasImageSource | undefined;
  /**
   * One list of points for each section between pauses. Empty if there is no map picture to draw
   * it on.
   */
  way: ScreenPoint[][];
  /** Each pet appears when this share of the track is drawn. */
  pets: { picture: ImageBitmap; at: ScreenPoint; share: number }[];
  /** Shown if there is no map. */
  scenery: CanvasImageSource | undefined;
  logo: CanvasImageSource | undefined;
  face: CanvasImageSource | undefined;
  name: string;
  date: string;
  summary: ActivitySummary | undefined;
}

/**
 * The hidden map is laid out in this size too, so its screen points can be used here without
 * conversion.
 */
export const posterSize = { width: 450, height: 800 };
const margin = 20;
/**
 * Ends at 574 + 206 = 780, which leaves the same margin of 20 below as at the sides.
 */
const card = { top: 574, height: 206, radius: 24 };
/**
 * Ends at 680 + 88 = 768, so the inset of 12 also holds towards the bottom of the card.
 */
const strip = { top: 680, height: 88, inset: 12, radius: 16 };
const faceRadius = 24;
export const petHeight = 72;
/** The share of the track during which a new pet grows to its full size. */
const petArrival = 0.05;

/** Space for the logo, the card, the avatar at the end of the track, and the pets. */
export const wayMargins = {
  top: 150,
  right: 60,
  bottom: posterSize.height - card.top + 50,
  left: 60,
};

/** Fills the canvas. `share` is the finished part of the workout, from 0 to 1. */
export function drawWorkoutPoster(
  context: CanvasRenderingContext2D,
  poster: WorkoutPoster,
  share = 1,
): void {
  const look = readLook();
  const scale = context.canvas.width / posterSize.width;
  // Replaces the transform instead of multiplying it, so that repeated frames on one canvas don't
  // add up. A canvas 720 wide gets 720 / 450 = 1.6.
  context.setTransform(scale, 0, 0, scale, 0, 0);
  context.textBaseline = 'alphabetic';
  // Covers the whole canvas and so wipes out the previous frame. It has to come first.
  drawGround(context, poster, look);
  const way = cutWay(poster.way, share);
  drawWay(context, way, look);
  drawPets(context, poster.pets, share);
  drawHead(context, poster, look);
  drawCard(context, poster, share, look);
  // The avatar sits at the tip of the drawn track. Without one it rests on the upper edge of the
  // card, at 68, 574, which is why it is painted after the card.
  const head = way.at(-1)?.at(-1) ?? { x: margin + 48, y: card.top };
  drawFace(context, poster.face, head, look);
}

function drawGround(
  context: CanvasRenderingContext2D,
  { land, scenery }: WorkoutPoster,
  look: Look,
): void {
  const { width, height } = posterSize;
  if (land) {
    context.drawImage(land, 0, 0, width, height);
    // The appended 00 is the alpha of a transparent end in the same color. This requires the look
    // to return colors as six hex digits.
    fillDown(context, [0, 150], [look('--color-page'), `${look('--color-page')}00`]);
    fillDown(context, [height - 300, height], [`${look('--color-sky')}00`, look('--color-sky')]);
    return;
  }
  fillDown(context, [0, height], [look('--color-page'), look('--color-sky')]);
  // Centered with 75 on both sides. It ends at 130 + 381 = 511, above the card.
  if (scenery) context.drawImage(scenery, (width - 300) / 2, 130, 300, 381);
}

function fillDown(
  context: CanvasRenderingContext2D,
  [top, bottom]: [number, number],
  colors: [string, string],
): void {
  const gradient = context.createLinearGradient(0, top, 0, bottom);
  // The index serves as the offset, 0 for the top and 1 for the bottom. A third color would get
  // the offset 2, which the canvas rejects with an exception.
  for (const [index, color] of colors.entries()) gradient.addColorStop(index, color);
  context.fillStyle = gradient;
  context.fillRect(0, top, posterSize.width, bottom - top);
}

function drawWay(context: CanvasRenderingContext2D, way: ScreenPoint[][], look: Look): void {
  // One path for all sections, stroked twice: the wide pass leaves a rim around the narrow one.
  // Each section begins with a move, so pauses stay visible as gaps.
  const line = new Path2D();
  for (const stretch of way) {
    for (const [index, { x, y }] of stretch.entries()) {
      if (index === 0) line.moveTo(x, y);
      else line.lineTo(x, y);
    }
  }
  context.lineCap = 'round';
  context.lineJoin = 'round';
  for (const [width, color] of [
    [11, '--color-card'],
    [6, '--color-track'],
  ] as const) {
    context.lineWidth = width;
    context.strokeStyle = look(color);
    context.stroke(line);
  }
  const start = way[0]?.[0];
  if (!start) return;
  fillCircle(context, start, 9, look('--color-card'));
  fillCircle(context, start, 6, look('--color-action'));
}

function drawPets(
  context: CanvasRenderingContext2D,
  pets: WorkoutPoster['pets'],
  share: number,
): void {
  for (const { picture, at, share: metAt } of pets) {
    // A pet met at 0.4 has (0.42 - 0.4) / 0.05 = 40% of its height at a share of 0.42. Before the
    // meeting the height is negative and nothing is drawn. The finished poster shows full size
    // even for pets met in the last 5%.
    const height = petHeight * (share === 1 ? 1 : Math.min(1, (share - metAt) / petArrival));
    const width = (height * picture.width) / picture.height;
    // The position marks the middle of the lower edge, so a growing pet stays on its spot.
    if (height > 0) context.drawImage(picture, at.x - width / 2, at.y - height, width, height);
  }
}

function drawHead(
  context: CanvasRenderingContext2D,
  { land, logo, date }: WorkoutPoster,
  look: Look,
): void {
  const x = posterSize.width - 24;
  writeText(context, date, { x, y: 53, size: 16, color: look('--color-ink-soft'), align: 'right' });
  // The scenery already contains the name of the app.
  if (land) drawBrand(context, logo, { x: 24, y: 26, size: 40, color: look('--color-ink') });
}

function drawCard(
  context: CanvasRenderingContext2D,
  { name, summary }: WorkoutPoster,
  share: number,
  look: Look,
): void {
  const width = posterSize.width - 2 * margin;
  context.save();
  context.shadowColor = look('--color-shade-20');
  // Canvas shadows ignore the transform, so the blur is scaled by hand. Restoring the state keeps
  // the shadow off the texts that follow.
  context.shadowBlur = 28 * context.getTransform().a;
  context.fillStyle = look('--color-card');
  fillBox(context, [margin, card.top, width, card.height], card.radius);
  context.restore();

  const right = margin + width - 20;
  // Written from right to left, since the place of each text depends on the measured width of the
  // one before.
  const unit = writeText(context, '公里', {
    x: right,
    y: card.top + 76,
    size: 18,
    weight: 700,
    color: look('--color-ink'),
    align: 'right',
  });
  const distance = writeText(context, toKilometres(share * (summary?.totalDistanceMeters ?? 0)), {
    x: right - unit - 8,
    y: card.top + 76,
    size: 60,
    weight: 800,
    color: look('--color-ink'),
    align: 'right',
  });
  const x = margin + 20;
  // The name gets what is left. With a unit 36 wide and a distance of 150, that is 410 - 36 - 150
  // - 24 - 40 = 160. The 24 includes the 8 between unit and distance, so 16 remain beside the
  // name.
  const room = right - unit - distance - 24 - x;
  const ink = look('--color-ink');
  writeText(context, name, { x, y: card.top + 76, size: 20, weight: 700, color: ink, room });

  const stripWidth = width - 2 * strip.inset;
  context.fillStyle = ink;
  fillBox(context, [margin + strip.inset, strip.top, stripWidth, strip.height], strip.radius);
  const figures = listFigures(summary, share);
  for (const [index, { name: label, value }] of figures.entries()) {
    // The strip is divided into equal columns. With three figures, the first two centers are 32 +
    // 386 × 0.5 / 3 ≈ 96 and 225.
    const middle = margin + strip.inset + (stripWidth * (index + 0.5)) / figures.length;
    const align = 'center';
    writeText(context, label, {
      x: middle,
      y: strip.top + 30,
      size: 14,
      color: look('--color-sky'),
      align,
    });
    // Gradients are placed in canvas coordinates, not relative to the text, so each column needs
    // its own.
    const gradient = context.createLinearGradient(middle - 50, 0, middle + 50, 0);
    gradient.addColorStop(0, look('--color-gold'));
    gradient.addColorStop(0.76, look('--color-accent-on-ink'));
    writeText(context, value, {
      x: middle,
      y: strip.top + 64,
      size: 24,
      weight: 700,
      color: gradient,
      align,
    });
  }
}

function drawFace(
  context: CanvasRenderingContext2D,
  face: WorkoutPoster['face'],
  { x, y }: ScreenPoint,
  look: Look,
): void {
  // The disc is 4 wider than the picture and remains as a ring, or as a plain disc if no picture
  // was loaded.
  fillCircle(context, { x, y }, faceRadius + 4, look('--color-accent'));
  context.save();
  context.beginPath();
  context.arc(x, y, faceRadius, 0, 2 * Math.PI);
  // The clip would also cut off all later drawing, including the next frame, if the state weren't
  // restored.
  context.clip();
  const side = 2 * faceRadius;
  if (face) context.drawImage(face, x - faceRadius, y - faceRadius, side, side);
  context.restore();
}

function fillCircle(
  context: CanvasRenderingContext2D,
  { x, y }: ScreenPoint,
  radius: number,
  color: string,
): void {
  context.fillStyle = color;
  context.beginPath();
  context.arc(x, y, radius, 0, 2 * Math.PI);
  context.fill();
}
