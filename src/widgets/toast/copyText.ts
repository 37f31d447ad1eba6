import { showTextToast } from './toasts';

/** Copies the text to the clipboard and shows a toast with the outcome. */
export async function copyText(text: string, success = '复制成功'): Promise<void> {
  try {
    await navigator.clipboard.writeText(text);
    showTextToast(success);
  } catch {
    showTextToast('没有复制成功');
  }
}
