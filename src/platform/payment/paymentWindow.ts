import { waitForForeground } from '../foreground';

export interface PaymentWindow {
  /** Opens the payment page. After that the window can't be read any more, and looks closed. */
  leaveFor(url: string): void;
  close(): void;
}

/**
 * Opens an empty window. Call it in the tap itself, since browsers block later windows: the URL of the payment comes
 * later. Returns undefined when the browser refuses.
 */
export function openPaymentWindow(text: string): PaymentWindow | undefined {
  const opened = window.open('', '_blank');
  if (!opened) return undefined;
  opened.document.title = text;
  opened.document.body.textContent = text;
  // The payment page must not get access to the app.
  opened.opener = null;
  return {
    leaveFor: (url) => opened.location.replace(url),
    close: () => opened.close(),
  };
}

const maxOpeningMs = 2000;

/** Resolves when the app is visible again after another window has covered it. */
export async function awaitReturn(): Promise<void> {
  await new Promise((resolve) => setTimeout(resolve, maxOpeningMs));
  await waitForForeground();
}
