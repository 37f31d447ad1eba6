import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';

/** The open input panel. `stickers` has the emoji, `extraActions` the pictures and videos. */
export type ChatInputPanel = 'none' | 'voice' | 'keyboard' | 'stickers' | 'extraActions';

/** The state of the input bar. The page of the chat owns it. */
export class ChatInputModel extends BaseViewModel {
  panel: ChatInputPanel = 'none';
  /** Whether to reopen the keyboard when the panel closes. */
  private wasTyping = false;

  setChatInputPanel(panel: ChatInputPanel): void {
    if (panel === this.panel) return;
    this.wasTyping = isInKeyboardsPlace(panel) && (this.wasTyping || this.panel === 'keyboard');
    this.panel = panel;
    this.notify();
  }

  /** Opens the panel, or closes it if it is open. */
  togglePanel(panel: ChatInputPanel): void {
    const next = this.wasTyping ? 'keyboard' : 'none';
    this.setChatInputPanel(panel === this.panel ? next : panel);
  }

  /** For a tap on the messages above the bar. */
  closeChatInputPanels(): void {
    if (this.panel !== 'voice') this.setChatInputPanel('none');
  }
}

function isInKeyboardsPlace(panel: ChatInputPanel): boolean {
  return panel === 'stickers' || panel === 'extraActions';
}
