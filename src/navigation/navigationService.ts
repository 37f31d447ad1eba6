import type { ReactNode } from 'react';
import type { PageMotion } from './routeDef';

/**
 * The one way from page to page. A location is a path with a query, as `buildRouteLocation` writes
 * it; the browser's address follows it, and system back is browser back.
 */
export interface NavigationService {
  /** Opens a page above the current one; settles with the value it is popped with. */
  pushLocation<Result = unknown>(location: string, extra?: unknown): Promise<Result | undefined>;
  /** The new page takes the top page's place. */
  replaceLocation<Result = unknown>(location: string, extra?: unknown): Promise<Result | undefined>;
  /**
   * Shows a dialog or sheet that has no location of its own above the current page. It is closed
   * like every page, so back closes it too, with `undefined`.
   */
  pushOverlay<Result = unknown>(
    content: ReactNode,
    options?: OverlayOptions,
  ): Promise<Result | undefined>;
  /**
   * Rebuilds the stack for the location: a living main page stays beneath a page that stands below
   * it, and is only given new arguments when the location is its own.
   */
  goLocation(location: string): Promise<void>;
  /** False when there was nothing left to pop; what was popped before stays popped. */
  popPagesWithResult(result?: unknown, count?: number): Promise<boolean>;
  /** Pops every page that can be popped and replaces the last one. */
  popAllAndGo(location: string): Promise<void>;
  /** The back button: the page beneath, or the main page when this was the only one. */
  popOrGoHome(result?: unknown): Promise<void>;
}

export interface OverlayOptions {
  /** The colour laid over the page beneath; none by default. */
  barrier?: string;
  /** A tap beside the content and Escape close the overlay unless told otherwise. */
  closesOnBarrierTap?: boolean;
  /** `fade`, for a dialog, unless told otherwise. */
  motion?: PageMotion;
}
