import type { ReactNode } from 'react';
import { ValueNotifier } from '#/services/notifier';

export interface ToastOptions {
  text: string;
  /** Drawn in place of the text. */
  content?: ReactNode;
  /** Milliseconds. */
  duration?: number;
  position?: 'top' | 'center' | 'bottom';
}

export interface ShownToast extends Required<Omit<ToastOptions, 'content'>> {
  id: number;
  content?: ReactNode;
}

export interface ToastState {
  toast?: ShownToast;
  /** The loading indicator's message. */
  loading?: string;
}

const toastDuration = 1500;
const longestLoading = 10_000;

const state = new ValueNotifier<ToastState>({});
let lastId = 0;
let loadingExpiry: ReturnType<typeof setTimeout> | undefined;

export function showTextToast(text: string): void {
  showToastWithOptions({ text });
}

/** Takes the place of the toast and of the loading indicator on the screen. */
export function showToastWithOptions(options: ToastOptions): void {
  clearTimeout(loadingExpiry);
  const toast = { duration: toastDuration, position: 'center' as const, ...options, id: ++lastId };
  state.setValue({ toast });
}

/** Stays until `hideLoadingToast`, at the longest for `duration` milliseconds; these may be infinite. */
export function showLoadingToast({
  duration = longestLoading,
  message = '用力加载中...',
}: {
  duration?: number;
  message?: string;
} = {}): void {
  clearTimeout(loadingExpiry);
  // A timer takes an infinite time for none.
  if (duration < Infinity) loadingExpiry = setTimeout(hideLoadingToast, duration);
  state.setValue({ ...state.getValue(), loading: message });
}

/** Leaves a text on the screen: callers say what went wrong and then hide the indicator. */
export function hideLoadingToast(): void {
  clearTimeout(loadingExpiry);
  const { toast, loading } = state.getValue();
  if (loading !== undefined) state.setValue({ toast });
}

/** Shows what is being done until it is done or has failed, however long that takes. */
export async function showLoadingWhile<Result>(
  message: string,
  action: Promise<Result>,
): Promise<Result> {
  showLoadingToast({ message, duration: Infinity });
  try {
    return await action;
  } finally {
    hideLoadingToast();
  }
}

/** A toast's time begins when it is drawn, so one that is asked for during start-up isn't lost. */
export function removeToast(id: number): void {
  const { toast, loading } = state.getValue();
  if (toast?.id === id) state.setValue({ loading });
}

export const { getValue: getToastState, subscribe: subscribeToToasts } = state;
