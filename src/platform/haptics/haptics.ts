const milliseconds = { selectionClick: 5, light: 10, medium: 20, heavy: 35, vibrate: 80 };

export type HapticKind = keyof typeof milliseconds;

/** Does nothing on a phone without vibration, and before the first touch, when browsers refuse it. */
export function playHaptic(kind: HapticKind): void {
  if (navigator.userActivation?.hasBeenActive) navigator.vibrate?.(milliseconds[kind]);
}
