/**
 * The one way from page to page. A location is a path with a query, as `buildRouteLocation` writes
 * it; the browser's address follows it, and system back is browser back.
 */
export interface NavigationService {
  /** Opens a page above the current one; settles with the value it is popped with. */
  pushLocation<Result = unknown>(location: string, extra?: unknown): Promise<Result | undefined>;
  /** The new page takes the top page's place. */
  replaceLocation<Result = unknown>(location: string, extra?: unknown): Promise<Result | undefined>;
  /** Rebuilds the page stack for the location; a living main page is only given new arguments. */
  goLocation(location: string): Promise<void>;
  /** False when there was nothing left to pop; what was popped before stays popped. */
  popPagesWithResult(result?: unknown, count?: number): Promise<boolean>;
  /** Pops every page that can be popped and replaces the last one. */
  popAllAndGo(location: string): Promise<void>;
  /** The back button: the page beneath, or the main page when this was the only one. */
  popOrGoHome(): Promise<void>;
}
