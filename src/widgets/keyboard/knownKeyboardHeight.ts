/*
 * Keeps one keyboard height in a notifier and mirrors it in the key-value cache. A height already
 * in memory takes precedence over the stored one, and a failing cache is only logged.
 */
import { appKeyValueCache } from '#/data/stores/keyValueCache';
import { ValueNotifier } from '#/services/notifier';

const key = 'keyboard_height';

/** The last height of this phone's keyboard; 0 while unknown. */
export const knownKeyboardHeight = new ValueNotifier(0);

export async function loadKeyboardHeight(): Promise<void> {
  if (knownKeyboardHeight.getValue()) return;
  try {
    const stored = await appKeyValueCache.getKeyValue(key);
    // Checked again, because a height may have been remembered during the await and must not be
    // overwritten.
    if (typeof stored === 'number' && !knownKeyboardHeight.getValue()) {
      knownKeyboardHeight.setValue(stored);
    }
  } catch (error) {
    console.debug('the keyboard’s height is not known', error);
  }
}

export async function rememberKeyboardHeight(height: number): Promise<void> {
  if (height === knownKeyboardHeight.getValue()) return;
  // Set before the write, so the height applies even if storing it fails.
  knownKeyboardHeight.setValue(height);
  try {
    await appKeyValueCache.putKeyValue(key, height);
  } catch (error) {
    console.debug('the keyboard’s height is not kept', error);
  }
}
