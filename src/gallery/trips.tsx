/*
 * Supplies made-up trips in pages, with delays and failures on request, and the row that draws one
 * trip. The view model computes each page from trip numbers with buildTrip, so nothing is stored
 * between requests but a few counters.
 */
import { AppException } from '#/data/errors';
import { navigation } from '#/navigation/navigator';
import { AppImage } from '#/widgets/image/AppImage';
import type { RowProps } from '#/widgets/list/ItemList';
import { AvatarStack } from '#/widgets/people/AvatarStack';
import { CursorPagedViewModel, type FetchedPage } from '#/widgets/viewModel/CursorPagedViewModel';
import styles from './trips.module.css';

export interface Trip {
  id: string;
  title: string;
  time: string;
  place: string;
  pictureUrl: string;
  faceUrls: string[];
  joined: number;
}

const titles = [
  '清晨去湖边走一圈，回来喝碗热汤',
  '老城墙夜跑',
  '跟着溪水上山，午后在竹林里扎营，第二天看日出',
  '周末骑行：沿江六十公里',
];
const places = ['东湖绿道南门', '老城墙游客中心', '青龙山停车场', '滨江公园三号码头集合，准时出发'];
const people = ['lin', 'chen', 'wu', 'zhao', 'he', 'xu', 'gao'];

/** The sandbox draws a picture for any name. */
function buildPictureUrl(kind: string, name: string): string {
  return `${location.origin}/pictures/${kind}/${name}.webp`;
}

/**
 * The number alone decides everything, so a trip looks the same each time it is built. For 61:
 * title index 61 % 4 = 1, day 61 % 30 + 1 = 2, faces from 61 % 7 = 5 on, wrapping round to the
 * first, and 3 + 427 % 40 = 30 participants.
 */
export function buildTrip(number: number): Trip {
  return {
    id: String(number),
    title: `${number + 1}. ${titles[number % titles.length]}`,
    time: `6月${(number % 30) + 1}日 周六 08:30`,
    place: places[number % places.length] ?? '',
    pictureUrl: buildPictureUrl('cover', `trip-${number % 60}`),
    faceUrls: [0, 1, 2].map((i) =>
      buildPictureUrl('face', people[(number + i) % people.length] ?? ''),
    ),
    joined: 3 + ((number * 7) % 40),
  };
}

interface Course {
  count: number;
  /** The numbers of the failing requests, counted from 1. */
  failures?: number[];
}

/** Trips in pages of twelve, with the delay of a mobile network. */
export class TripsViewModel extends CursorPagedViewModel<Trip> {
  selectedId = '';
  protected override readonly pageSize = 12;
  private requests = 0;
  /** Every refresh adds a participant to each trip, so that the change is visible. */
  private newcomers = 0;

  constructor(private readonly course: Course) {
    super();
  }

  /**
   * An arrow function keeps this when passed as a callback. The id is set before notify, so
   * listeners read the new one.
   */
  readonly select = (id: string): void => {
    this.selectedId = id;
    this.notify();
  };

  protected async fetchPage(cursor: string, limit: number): Promise<FetchedPage<Trip>> {
    // Counted before the wait, so overlapping requests get different numbers. A retry gets the
    // next number, so failures: [2] fails once and then recovers.
    this.requests++;
    const hasFailed = this.course.failures?.includes(this.requests);
    await new Promise((resolve) => setTimeout(resolve, 600));
    if (hasFailed) throw new AppException('网络开小差了');
    const start = Number(cursor);
    // The last page may be shorter: 30 trips come as 0–11, 12–23 and 24–29, with cursors "12" and
    // "24" between them.
    const end = Math.min(start + limit, this.course.count);
    // Comes after the throw, so a failed request adds nobody. The first load counts as well: trip
    // 0 starts with 3 + 1 = 4.
    if (start === 0) this.newcomers++;
    const items = Array.from({ length: end - start }, (_, i) => {
      const trip = buildTrip(start + i);
      return { ...trip, joined: trip.joined + this.newcomers };
    });
    return { items, nextCursor: end < this.course.count ? String(end) : '' };
  }
}

/**
 * The row is one button, so its parts are spans, as HTML allows no block elements inside a button.
 */
export function TripRow({ item }: RowProps<Trip>) {
  return (
    <button
      type="button"
      className={styles.trip}
      onClick={() => navigation.pushLocation('/gallery?group=texts')}
    >
      <AppImage src={item.pictureUrl} width={96} height={96} radius={12} />
      <span className={styles.words}>
        <strong>{item.title}</strong>
        <span>{item.time}</span>
        <span>{item.place}</span>
        <span className={styles.people}>
          <AvatarStack urls={item.faceUrls} size={20} overlap={6} />
          {item.joined}人参加
        </span>
      </span>
    </button>
  );
}
