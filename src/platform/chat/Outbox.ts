import { redrawPicture } from '../media/pictures';
import type { ChatService } from './ChatService';
import { chatCode, kindOfChatCode } from './chatCodes';
import type { WireMessage } from './chatProtocol';
import type { ChatResult, MessageContent, OutgoingContent } from './chatTypes';
import { toFile } from './LocalMedia';
import type { PendingMessage, PendingMessages } from './store/PendingMessages';

export interface OutboxOwner {
  messageAccepted(message: WireMessage): void;
  messageRefused(pending: PendingMessage, refusal: ChatResult): void;
}

/**
 * Sends pending messages, one after the other in each conversation. A retry keeps the id of the message, so the
 * service counts it once, also when two tabs send the same one.
 */
export class Outbox {
  private readonly sendQueues = new Map<string, Promise<void>>();
  /** By conversation, the order of the last accepted message. Its event may arrive later. */
  private readonly lastOrders = new Map<string, number>();
  private hasEnded = false;

  constructor(
    private readonly pendingMessages: PendingMessages,
    private readonly service: ChatService,
    private readonly owner: OutboxOwner,
  ) {}

  end(): void {
    this.hasEnded = true;
  }

  /** Includes messages from an earlier start of the app. */
  async sendAll(): Promise<void> {
    for (const id of await this.pendingMessages.listConversationIds()) this.send(id);
  }

  send(conversationId: string): void {
    const queue = this.sendQueues.get(conversationId) ?? Promise.resolve();
    const next = queue
      .then(() => this.sendWaiting(conversationId))
      .catch((error) => {
        if (!this.hasEnded) console.warn('messages wait for the next log-in:', error);
      });
    this.sendQueues.set(conversationId, next);
  }

  private async sendWaiting(conversationId: string): Promise<void> {
    while (!this.hasEnded) {
      const pending = await this.pendingMessages.findNext(conversationId);
      if (!pending) return;
      const { code, description, data } = await this.deliver(pending);
      if (this.hasEnded) return;
      if (data) {
        this.lastOrders.set(conversationId, data.order);
        await this.pendingMessages.accept(data);
        this.owner.messageAccepted(data);
      } else if (kindOfChatCode(code) === 'refused') {
        const refused = await this.pendingMessages.refuse(
          pending.id,
          this.lastOrders.get(conversationId),
        );
        if (refused) this.owner.messageRefused(refused, { code, description });
      } else return;
    }
  }

  private async deliver(pending: PendingMessage): Promise<ChatResult<WireMessage>> {
    const { id, conversationId, files } = pending;
    let { content } = pending;
    for (const [name, file] of Object.entries(files)) {
      if (Reflect.get(content, name)) continue;
      const ready = await prepareFile(file, content).catch((error) => {
        console.debug('a picture that does not open:', error);
      });
      if (!ready) return unreadablePicture;
      const upload = await this.insist(() => this.service.upload(ready));
      if (!upload.data) return { code: upload.code, description: upload.description };
      content = { ...content, [name]: upload.data };
      await this.pendingMessages.keepContent(id, content);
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

/** Pictures are compressed right before the upload, so that the original is stored at once. */
async function prepareFile(file: Blob, content: MessageContent): Promise<Blob> {
  return content.kind === 'image' ? redrawPicture(toFile(file), content) : file;
}

/** Splits a message into its content and the files that must be uploaded first. */
export function toPendingContent(
  content: OutgoingContent,
): Pick<PendingMessage, 'content' | 'files'> {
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
