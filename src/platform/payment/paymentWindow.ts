export interface PaymentWindow {
  /** Leaves for the payment page. From then on the window can't be asked, and seems to be closed. */
  leaveFor(url: string): void;
  close(): void;
}

/**
 * Browsers open a window only in a tap itself, when the payment has no address yet: it opens empty.
 * Nothing when the browser refuses.
 */
export function openPaymentWindow(text: string): PaymentWindow | undefined {
  const opened = window.open('', '_blank');
  if (!opened) return undefined;
  opened.document.title = text;
  opened.document.body.textContent = text;
  // The payment page shall not reach into the app.
  opened.opener = null;
  return {
    leaveFor: (url) => opened.location.replace(url),
    close: () => opened.close(),
  };
}

const longestOpeningMs = 2000;

/** Settles when the person has the app before them again, after another window has covered it. */
export async function awaitReturn(): Promise<void> {
  await new Promise((resolve) => setTimeout(resolve, longestOpeningMs));
  if (document.visibilityState === 'visible') return;
  await new Promise((resolve) =>
    document.addEventListener('visibilitychange', resolve, { once: true }),
  );
}
