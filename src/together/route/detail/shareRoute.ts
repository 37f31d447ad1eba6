/*
 * Draws a share card from the current map and a caption, and passes it to WeChat. The map is first
 * made to show the whole route, then photographed once it is complete, and the picture is drawn on
 * a canvas with the title and length below. If no card results, a toast appears instead.
 */
import { rememberPlace } from '#/navigation/place';
import { showLoadingWhile, showTextToast } from '#/widgets/toast/toasts';
import { shareImageToWeChat } from '#/widgets/wechat/weChat';
import type { RouteMapModel } from '../shared/map/RouteMapModel';
import type { RouteOnMap } from '../shared/routeChoice';
import { formatRouteLength } from '../shared/routeFigures';

/** Without a complete map after this time, a toast asks the user to try again. */
const maxWaitMs = 8000;

/** Sends a picture of the route and its map to a friend in WeChat. */
export async function shareRoute(map: RouteMapModel): Promise<void> {
  if (!map.chosen) return;
  // Remembered before the slow drawing. If the user has gone elsewhere by the time it ends,
  // neither the share nor the toast should appear.
  const isHere = rememberPlace();
  const card = await showLoadingWhile('分享中…', drawCard(map, map.chosen));
  if (!isHere()) return;
  if (card) await shareImageToWeChat(card, 'chat');
  else showTextToast('地图还没有画好，请稍后重试');
}

async function drawCard(map: RouteMapModel, route: RouteOnMap): Promise<Blob | undefined> {
  // Comes before the wait, so that the awaited completion belongs to the view of the whole route.
  map.showWhole();
  const hasLand = await map.map.completions.waitForNext(maxWaitMs);
  const picture = hasLand && (await map.map.takePicture());
  if (!picture) return undefined;
  const land = await createImageBitmap(picture);
  // Read before land.close(), which sets the bitmap's size to 0. A picture of 1000 by 2000 gives a
  // card of 1000 by 1400; what lies below that is cut off.
  const { width } = land;
  // The route lies in the upper part of the map, above the panel.
  const canvas = new OffscreenCanvas(width, width + Math.floor(land.height / 5));
  const context = canvas.getContext('2d');
  if (!context) return undefined;
  context.drawImage(land, 0, 0);
  land.close();
  drawCaption(context, route);
  return canvas.convertToBlob({ type: 'image/jpeg', quality: 0.9 });
}

/** As fractions of the card's width. */
const caption = { height: 0.2, margin: 0.05, title: 0.055, figures: 0.04 };

function drawCaption(
  context: OffscreenCanvasRenderingContext2D,
  { title, lengthMetres }: RouteOnMap,
): void {
  const { width, height } = context.canvas;
  // A canvas can't resolve CSS variables, so their values are read from the root element.
  const look = getComputedStyle(document.documentElement);
  const read = (token: string) => look.getPropertyValue(token).trim();
  const write = (text: string, size: number, weight: number, y: number, color: string) => {
    context.font = `${weight} ${size * width}px ${read('--font-family')}`;
    context.fillStyle = read(color);
    // The last argument squeezes long text into the margins: on a card 1000 wide, text starts at
    // 50 and takes up at most 900.
    context.fillText(text, caption.margin * width, y, width * (1 - 2 * caption.margin));
  };
  // For a card of 1000 by 1400 the caption starts at 1200, covering the bottom of the map, and the
  // title's baseline is at 1290.
  const top = height - caption.height * width;
  context.fillStyle = read('--color-card');
  context.fillRect(0, top, width, height - top);
  write(title, caption.title, 800, top + width * 0.09, '--color-ink');
  if (lengthMetres > 0) {
    const length = `全程${formatRouteLength(lengthMetres)}`;
    write(length, caption.figures, 400, top + width * 0.155, '--color-text-muted');
  }
}
