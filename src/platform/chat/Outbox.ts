import { redrawPicture } from '../media/pictures';
import type { ChatService } from './ChatService';
import { chatCode, kindOfChatCode } from './chatCodes';
import type { WireMessage } from './chatProtocol';
import type { ChatResult, MessageContent, OutgoingContent } from './chatTypes';
import { toFile } from './LocalMedia';
import type { Letter, Letters } from './store/Letters';

export interface OutboxOwner {
  messageAccepted(message: WireMessage): void;
  messageRefused(letter: Letter, refusal: ChatResult): void;
}

/**
 * Sends what waits, one message after the other in each conversation. Whatever is repeated keeps its id, by
 * which the service counts it once: also when two tabs send the same.
 */
export class Outbox {
  private readonly lines = new Map<string, Promise<void>>();
  /** The order of the last accepted message by conversation: the event that tells the phone of it may be late. */
  private readonly lastOrders = new Map<string, number>();
  private hasEnded = false;

  constructor(
    private readonly letters: Letters,
    private readonly service: ChatService,
    private readonly owner: OutboxOwner,
  ) {}

  end(): void {
    this.hasEnded = true;
  }

  /** What an earlier start of the app has left, too. */
  async sendAll(): Promise<void> {
    for (const id of await this.letters.listConversationIds()) this.send(id);
  }

  send(conversationId: string): void {
    const line = this.lines.get(conversationId) ?? Promise.resolve();
    const next = line
      .then(() => this.sendWaiting(conversationId))
      .catch((error) => {
        if (!this.hasEnded) console.warn('messages wait for the next log-in:', error);
      });
    this.lines.set(conversationId, next);
  }

  private async sendWaiting(conversationId: string): Promise<void> {
    while (!this.hasEnded) {
      const letter = await this.letters.findNext(conversationId);
      if (!letter) return;
      const { code, description, data } = await this.deliver(letter);
      if (this.hasEnded) return;
      if (data) {
        this.lastOrders.set(conversationId, data.order);
        await this.letters.accept(data);
        this.owner.messageAccepted(data);
      } else if (kindOfChatCode(code) === 'refused') {
        const refused = await this.letters.refuse(letter.id, this.lastOrders.get(conversationId));
        if (refused) this.owner.messageRefused(refused, { code, description });
      } else return;
    }
  }

  private async deliver(letter: Letter): Promise<ChatResult<WireMessage>> {
    const { id, conversationId, files } = letter;
    let { content } = letter;
    for (const [name, file] of Object.entries(files)) {
      if (Reflect.get(content, name)) continue;
      const ready = await prepareFile(file, content).catch((error) => {
        console.debug('a picture that does not open:', error);
      });
      if (!ready) return unreadablePicture;
      const upload = await this.insist(() => this.service.upload(ready));
      if (!upload.data) return { code: upload.code, description: upload.description };
      content = { ...content, [name]: upload.data };
      await this.letters.keepContent(id, content);
    }
    return this.insist(() => this.service.ask('send', { id, conversationId, content }));
  }

  private insist<Data>(ask: () => Promise<ChatResult<Data>>): Promise<ChatResult<Data>> {
    return this.service.insist(ask, () => this.hasEnded);
  }
}

const unreadablePicture = {
  code: chatCode.unreadablePicture,
  description: '这张图片打不开，请换一张',
};

/** Pictures wait as they were chosen, so that none is lost while others are drawn. */
async function prepareFile(file: Blob, content: MessageContent): Promise<Blob> {
  return content.kind === 'image' ? redrawPicture(toFile(file), content) : file;
}

/** What is sent, and the files whose addresses it lacks. */
export function toLetterContent(content: OutgoingContent): Pick<Letter, 'content' | 'files'> {
  switch (content.kind) {
    case 'txt':
      return { content, files: {} };
    case 'video': {
      const { file, snapshot, ...rest } = content;
      return {
        content: { ...rest, url: '', snapshotUrl: '' },
        files: { url: file, snapshotUrl: snapshot },
      };
    }
    default: {
      const { file, ...rest } = content;
      return { content: { ...rest, url: '' }, files: { url: file } };
    }
  }
}
