import { showTextToast } from './toasts';

/** Puts the text on the clipboard, and says whether it is there. */
export async function copyText(text: string, success = '复制成功'): Promise<void> {
  try {
    await navigator.clipboard.writeText(text);
    showTextToast(success);
  } catch {
    showTextToast('没有复制成功');
  }
}
