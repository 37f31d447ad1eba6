/*
 * Holds the view state of a place search and calls `onChange` after each change. `search`, `show`
 * and `clear` each take a new turn in the shared `LoadOrder`, so a load from an earlier turn can
 * no longer change the state.
 */
import { newNetworkError } from '#/data/errors';
import { LoadOrder } from '#/data/LoadOrder';
import {
  copyViewStateWith,
  newInitialViewState,
  newSuccessViewState,
  type ViewState,
  wrapAsViewState,
} from '#/data/viewState';
import type { Coordinates } from '#/platform/location/geoPoint';
import { type PickedPlace, searchPoiAround } from '#/platform/map/searchPoiAround';

/** Searches for places. Only the latest request counts, and the earlier places stay until it is answered. */
export class PlaceSearch {
  answer: ViewState<readonly PickedPlace[]> = newInitialViewState();
  private readonly order = new LoadOrder();
  private latest: Promise<void> | undefined;

  constructor(private readonly onChange: () => void) {}

  get places(): readonly PickedPlace[] {
    return this.answer.data ?? [];
  }

  search(around: Coordinates, keyword?: string): void {
    // `load` runs up to its first await before this assignment, so `onChange` has already reported
    // the loading state by then.
    this.latest = this.load(around, keyword);
  }

  /** Shows these places and drops the answer of a running search. */
  show(places: readonly PickedPlace[]): void {
    this.order.begin();
    this.latest = undefined;
    this.change(newSuccessViewState(places));
  }

  clear(): void {
    this.order.begin();
    this.latest = undefined;
    this.change(newInitialViewState());
  }

  async waitForLatest(): Promise<void> {
    let awaited: Promise<void> | undefined;
    // A search that starts during the await replaces `latest`, so one look is not enough. If B
    // replaces A, the loop awaits A, then B, and ends when `latest` is still B.
    while (awaited !== this.latest) {
      awaited = this.latest;
      await awaited;
    }
  }

  dispose(): void {
    this.order.dispose();
  }

  private async load(around: Coordinates, keyword?: string): Promise<void> {
    const isLatest = this.order.begin();
    this.change(copyViewStateWith(this.answer, { state: 'loading' }));
    const search = searchPoiAround(around, keyword).catch((error) => {
      throw newNetworkError(error);
    });
    const answer = await wrapAsViewState(search);
    if (isLatest()) this.change(answer);
  }

  private change(answer: ViewState<readonly PickedPlace[]>): void {
    this.answer = answer;
    this.onChange();
  }
}
