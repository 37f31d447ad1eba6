import { showTextToast } from './toasts';

/** Puts the text on the clipboard, and says whether it is there. */
export async function copyText(text: string): Promise<void> {
  try {
    await navigator.clipboard.writeText(text);
    showTextToast('复制成功');
  } catch {
    showTextToast('没有复制成功');
  }
}
