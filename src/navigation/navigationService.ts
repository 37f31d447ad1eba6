import type { ReactNode } from 'react';
import type { PageMotion } from './routeDef';

/**
 * The only way to change pages. A location is a path with a query, as `buildRouteLocation` writes it. The browser's
 * address follows, and the phone's back button is the browser's.
 */
export interface NavigationService {
  /** Opens a page above the current one. Resolves with the page's result when it closes. */
  pushLocation<Result = unknown>(location: string, extra?: unknown): Promise<Result | undefined>;
  /** Opens a page in place of the current one. */
  replaceLocation<Result = unknown>(location: string, extra?: unknown): Promise<Result | undefined>;
  /**
   * Shows a dialog or sheet without its own location above the current page. Back closes it like any page, with
   * `undefined`.
   */
  pushOverlay<Result = unknown>(
    content: ReactNode,
    options?: OverlayOptions,
  ): Promise<Result | undefined>;
  /**
   * Rebuilds the stack for the location. A mounted main page stays beneath a page with the prefix "/", and gets new
   * arguments if the location is its own.
   */
  goLocation(location: string): Promise<void>;
  /** Returns false if there weren't enough pages to pop. The popped ones stay closed. */
  popPagesWithResult(result?: unknown, count?: number): Promise<boolean>;
  /** Closes all pages and opens this one. */
  popAllAndGo(location: string): Promise<void>;
  /** Like the back button: returns to the page beneath, or opens the main page if there is none. */
  popOrGoHome(result?: unknown): Promise<void>;
}

export interface OverlayOptions {
  /** The colour over the page beneath; none by default. */
  barrier?: string;
  /** Whether Escape and a tap beside the content close the overlay. True by default. */
  closesOnBarrierTap?: boolean;
  /** `fade` by default, as for a dialog. */
  motion?: PageMotion;
}
