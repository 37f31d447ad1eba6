/*
 * Plays voice messages of one chat through the player that the whole app shares, and remembers
 * which ones were heard. A tap calls play, the player's changes come back through followPlayer,
 * and a completed sound leads to playNext. The heard state lives in a map that is filled from
 * notes on the phone as they are needed. Since others can take the shared player, the queue
 * compares addresses before it acts on it.
 */
import type { ChatMessage } from '#/platform/chat/chatTypes';
import { sharedPlayer } from '#/platform/player/sharedPlayer';
import { ImService } from '#/services/imService';
import { getService } from '#/services/locator';
import { showTextToast } from '#/widgets/toast/toasts';
import { BaseViewModel } from '#/widgets/viewModel/BaseViewModel';
import type { ChatMessageListModel } from './ChatMessageListModel';
import { getVoiceAddress } from './messageMedia';

/** Plays the tapped voice message, and then the later ones that weren't played yet. */
export class VoiceQueue extends BaseViewModel {
  /** The message that is playing, or empty. */
  playingId = '';
  /**
   * Tells whether the shared player still holds the sound of this queue.
   */
  private playingAddress = '';
  /** By message id, as far as the local notes are loaded. */
  private readonly heard = new Map<string, boolean>();

  constructor(private readonly list: ChatMessageListModel) {
    super();
  }

  override onStart(): void {
    this.track(sharedPlayer.subscribe(this.followPlayer));
    this.track(() => this.stop());
  }

  /** True for messages of others that are known to be unplayed. */
  hasDot({ id }: ChatMessage): boolean {
    // A missing entry means that the note isn't read yet, and gives no dot.
    return this.heard.get(id) === false;
  }

  async readNote(message: ChatMessage): Promise<void> {
    // Called for its side effect: it puts the answer into the map.
    if (!this.heard.has(message.id)) await this.isUnheard(message);
  }

  /** Stops the message if it is playing. */
  play(message: ChatMessage): void {
    void this.markHeard(message);
    const address = getVoiceAddress(message);
    // Must be read before stop, which clears playingId.
    const isPlaying = message.id === this.playingId;
    this.stop();
    if (isPlaying || !address) return;
    this.playingId = message.id;
    this.playingAddress = address;
    sharedPlayer.setSource({ url: address, mediaType: 'audio' });
    void sharedPlayer.play();
  }

  stop(): void {
    // If another part of the app has taken the player, its sound must go on, so nothing is
    // released.
    if (this.playingId && sharedPlayer.holds(this.playingAddress)) {
      // Cleared before the release, so that followPlayer ignores a change which the release itself
      // causes.
      this.playingId = '';
      sharedPlayer.release();
    }
    this.playingId = '';
    this.notify();
  }

  private readonly followPlayer = (): void => {
    if (!this.playingId) return;
    const { status } = sharedPlayer.getState();
    if (!sharedPlayer.holds(this.playingAddress)) this.stop();
    else if (status === 'complete') void this.playNext();
    else if (status === 'error') {
      this.stop();
      showTextToast('没有播放成功');
    }
  };

  private async playNext(): Promise<void> {
    const messages = this.list.viewState.data?.items ?? [];
    // Looked up before stop clears the id.
    const place = messages.findIndex(({ id }) => id === this.playingId);
    this.stop();
    // Newer messages stand before the finished one, so they are reversed to go on in time order.
    // With m5 to m1 in the list and m1 finished, place is 4 and the order is m2, m3, m4, m5. If
    // the message is gone from the list, nothing follows.
    for (const message of messages.slice(0, Math.max(0, place)).reverse()) {
      if (!(await this.isUnheard(message))) continue;
      // While the note was read, the user may have started another message or left the chat. Both
      // end the chain.
      if (!this.playingId && !this.isDisposed) this.play(message);
      return;
    }
  }

  private async isUnheard(message: ChatMessage): Promise<boolean> {
    const { id, msgID, content, sender } = message;
    if (content.kind !== 'audio' || sender.userId === this.list.ownId) return false;
    if (!this.heard.has(id)) {
      const isHeard = await readHeardNote(msgID);
      // A tap during the read may have set true already, which an older note must not replace.
      if (!this.heard.has(id)) this.heard.set(id, isHeard);
      this.notify();
    }
    return this.heard.get(id) === false;
  }

  private async markHeard({ id, msgID }: ChatMessage): Promise<void> {
    // Set before the first await, so the dot goes at once, even if the note can't be written.
    this.heard.set(id, true);
    this.notify();
    if (!msgID) return;
    try {
      const client = await getService(ImService).openChat();
      await client.setLocalCustomData(msgID, JSON.stringify({ hasListened: true }));
    } catch (error) {
      console.debug('not noted as heard:', error);
    }
  }
}

async function readHeardNote(msgID: string): Promise<boolean> {
  try {
    const client = await getService(ImService).openChat();
    const note = await client.getLocalCustomData(msgID);
    // An empty note counts as unheard and isn't parsed, since JSON.parse would throw. A failed
    // read also counts as unheard.
    return note !== '' && JSON.parse(note).hasListened === true;
  } catch (error) {
    console.debug('nobody knows whether it was heard:', error);
    return false;
  }
}
