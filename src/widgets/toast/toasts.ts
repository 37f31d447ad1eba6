import type { ReactNode } from 'react';
import { ValueNotifier } from '#/services/notifier';

export interface ToastOptions {
  text: string;
  /** Shown instead of the text. */
  content?: ReactNode;
  /** In milliseconds. */
  duration?: number;
  position?: 'top' | 'center' | 'bottom';
}

export interface ShownToast extends Required<Omit<ToastOptions, 'content'>> {
  id: number;
  content?: ReactNode;
}

export interface ToastState {
  toast?: ShownToast;
  /** The text of the loading indicator. */
  loading?: string;
}

const defaultDurationMs = 1500;
const loadingTimeoutMs = 10_000;
const waitNoteMs = 4000;

const state = new ValueNotifier<ToastState>({});
let lastId = 0;
let loadingExpiry: ReturnType<typeof setTimeout> | undefined;

export function showTextToast(text: string): void {
  showToastWithOptions({ text });
}

const loadFailure = '接口异常';
let isLoadFailureWaiting = false;

/**
 * For content that a page couldn't load, for any reason. Loads that fail together show one toast. It follows another
 * message that is visible, for instance that a report was sent.
 */
export function showLoadFailure(): void {
  const { toast } = state.getValue();
  if (!toast) showTextToast(loadFailure);
  else if (toast.text !== loadFailure) isLoadFailureWaiting = true;
}

/** Replaces the current toast and hides the loading indicator. */
export function showToastWithOptions(options: ToastOptions): void {
  clearTimeout(loadingExpiry);
  const toast = {
    duration: defaultDurationMs,
    position: 'center' as const,
    ...options,
    id: ++lastId,
  };
  state.setValue({ toast });
}

/** Shows the loading indicator until `hideLoadingToast` or for `duration` milliseconds, which may be infinite. */
export function showLoadingToast({
  duration = loadingTimeoutMs,
  message = '用力加载中...',
}: {
  duration?: number;
  message?: string;
} = {}): void {
  clearTimeout(loadingExpiry);
  // `setTimeout` treats an infinite delay as 0.
  if (duration < Infinity) loadingExpiry = setTimeout(hideLoadingToast, duration);
  state.setValue({ ...state.getValue(), loading: message });
}

/** For a wait until an earlier request has a result. The loading indicator follows when the note disappears. */
export function showWaitForResult(earlier: string): void {
  const text = `刚才的${earlier}还没有结果，正在确认，最多等一分钟`;
  showToastWithOptions({ text, duration: waitNoteMs });
  showLoadingToast({ message: '确认中...', duration: Infinity });
}

/** Keeps a toast visible: callers show an error first and then hide the indicator. */
export function hideLoadingToast(): void {
  clearTimeout(loadingExpiry);
  const { toast, loading } = state.getValue();
  if (loading !== undefined) state.setValue({ toast });
}

/** Shows the loading indicator until the action settles, without a timeout. */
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

/** Called by the toast itself. Its duration starts when it renders, so a toast during start-up isn't lost. */
export function removeToast(id: number): void {
  const { toast, loading } = state.getValue();
  if (toast?.id !== id) return;
  state.setValue({ loading });
  // The loading indicator belongs to a newer action, which tells its own result.
  if (isLoadFailureWaiting && loading === undefined) showTextToast(loadFailure);
  isLoadFailureWaiting = false;
}

export const { getValue: getToastState, subscribe: subscribeToToasts } = state;
