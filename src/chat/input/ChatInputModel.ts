import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';

/** What the person writes with: `stickers` are the emoji, `extraActions` send pictures and videos. */
export type ChatInputPanel = 'none' | 'voice' | 'keyboard' | 'stickers' | 'extraActions';

/** How somebody writes in a chat. The chat's page owns it and hands it to the bar. */
export class ChatInputModel extends BaseViewModel {
  panel: ChatInputPanel = 'none';
  /** The keyboard comes back when the panel in its place is closed. */
  private wasTyping = false;

  setChatInputPanel(panel: ChatInputPanel): void {
    if (panel === this.panel) return;
    this.wasTyping = isInKeyboardsPlace(panel) && (this.wasTyping || this.panel === 'keyboard');
    this.panel = panel;
    this.notify();
  }

  /** Opens the panel, or closes it when it is open. */
  togglePanel(panel: ChatInputPanel): void {
    const next = this.wasTyping ? 'keyboard' : 'none';
    this.setChatInputPanel(panel === this.panel ? next : panel);
  }

  /** The person turns to what stands above the bar. */
  closeChatInputPanels(): void {
    if (this.panel !== 'voice') this.setChatInputPanel('none');
  }
}

function isInKeyboardsPlace(panel: ChatInputPanel): boolean {
  return panel === 'stickers' || panel === 'extraActions';
}
