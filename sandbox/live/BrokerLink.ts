/*
 * Speaks the broker's side of MQTT over one WebSocket. Incoming bytes go through the parser to a
 * single entry point, which demands a successful greeting before it serves other packets. The link
 * holds the subscribed topics and unconfirmed messages, while a keeper decides who may connect,
 * hear and write. Outgoing packets share one send method, which drops them when the socket isn't
 * open or the link is silent.
 */
import {
  generate,
  type IConnectPacket,
  type IPublishPacket,
  type Packet,
  parser,
} from 'mqtt-packet';
import type { WebSocket } from 'ws';

/** MQTT reason codes. 0 means success. */
export const reason = {
  unsupportedVersion: 0x84,
  badClientId: 0x85,
  badPassword: 0x86,
  notAuthorized: 0x87,
  takenOver: 0x8e,
} as const;

export interface Greeting {
  clientId: string;
  userName: string;
  password: string;
}

interface LinkKeeper {
  /** Returns a reason code, or 0 to accept the phone. */
  greet(greeting: Greeting): number;
  /**
   * Asked when a phone subscribes and again for each message, so a right that is lost later takes
   * effect without a new subscription.
   */
  mayHear(topic: string): boolean;
  /**
   * Called after subscriptions as well as cancellations, once the phone has been sent its answer.
   */
  topicsChanged(): void;
  mayWrite(topic: string): boolean;
  take(topic: string, payload: Uint8Array): void;
  /** Checked before each packet: the person may have logged out. */
  isAuthorized(): boolean;
  /** The link stays open but transfers nothing. */
  isSilent(): boolean;
}

/**
 * Given to both the parser and the generator, since the layout of packets depends on the version:
 * reason codes belong to MQTT 5.
 */
const version = { protocolVersion: 5 };

/** The connection to one phone, in the part of MQTT 5 that the app uses. */
export class BrokerLink {
  /**
   * Compared as whole names in `tell`, so a subscription stands for one exact topic.
   */
  readonly topics = new Set<string>();
  private isGreeted = false;
  /** Messages with QoS 2, which are handled when the phone confirms them. */
  private readonly pending = new Map<number, () => void>();

  constructor(
    private readonly socket: WebSocket,
    private readonly keeper: LinkKeeper,
  ) {
    const packets = parser(version);
    packets.on('packet', (packet) => this.answer(packet));
    packets.on('error', () => this.cut());
    socket.on('message', (data) => {
      // What arrives during silence is dropped, not kept for later.
      if (!keeper.isSilent()) packets.parse(data as Buffer);
    });
    // An error is followed by "close", which is handled.
    socket.on('error', () => {});
  }

  /**
   * Passes a message to the phone if it has subscribed and may still hear the topic. It goes out
   * with QoS 0, so no confirmation is expected. A phone that is no longer authorized is cut off
   * instead.
   */
  tell(topic: string, payload: Uint8Array): void {
    if (!this.topics.has(topic) || !this.keeper.mayHear(topic)) return;
    if (!this.keeper.isAuthorized()) {
      this.cut();
      return;
    }
    const content = { topic, payload: Buffer.from(payload) };
    this.send({ cmd: 'publish', ...content, qos: 0, dup: false, retain: false });
  }

  /**
   * Ends the link with a reason. The packet has to go first, as nothing is sent once the socket is
   * closing.
   */
  dismiss(reasonCode: number): void {
    this.send({ cmd: 'disconnect', reasonCode });
    this.socket.close();
  }

  /**
   * Drops the connection at once, without a reason or a closing handshake.
   */
  cut(): void {
    this.socket.terminate();
  }

  private send(packet: Packet): void {
    if (this.socket.readyState !== this.socket.OPEN || this.keeper.isSilent()) return;
    this.socket.send(generate(packet, version));
  }

  /**
   * The first packet must be "connect". A second one goes on to `serve`, which has no case for it
   * and cuts the link.
   */
  private answer(packet: Packet): void {
    if (packet.cmd === 'connect' && !this.isGreeted) this.greet(packet);
    else if (this.isGreeted && this.keeper.isAuthorized()) this.serve(packet);
    else this.cut();
  }

  /**
   * Other protocol versions are refused without asking the keeper. The password arrives as bytes
   * and is turned into text; a missing one becomes ''.
   */
  private greet({ clientId, username = '', password, protocolVersion }: IConnectPacket): void {
    const greeting = { clientId, userName: username, password: String(password ?? '') };
    const reasonCode =
      protocolVersion === 5 ? this.keeper.greet(greeting) : reason.unsupportedVersion;
    this.isGreeted = reasonCode === 0;
    this.send({ cmd: 'connack', reasonCode, sessionPresent: false });
    // A refused phone still gets its "connack" with the reason before the socket closes.
    if (!this.isGreeted) this.socket.close();
  }

  private serve(packet: Packet): void {
    const { messageId = 0 } = packet;
    switch (packet.cmd) {
      case 'pingreq':
        this.send({ cmd: 'pingresp' });
        break;
      case 'subscribe': {
        // One code per topic, in the order of the request: for an allowed and a forbidden topic
        // [0, 0x87]. The 0 also means that QoS 0 is granted, whatever was asked for.
        const granted = packet.subscriptions.map(({ topic }) => this.subscribe(topic));
        this.send({ cmd: 'suback', messageId, granted });
        this.keeper.topicsChanged();
        break;
      }
      case 'unsubscribe': {
        for (const topic of packet.unsubscriptions) this.topics.delete(topic);
        const granted = packet.unsubscriptions.map(() => 0);
        this.send({ cmd: 'unsuback', messageId, granted });
        this.keeper.topicsChanged();
        break;
      }
      case 'publish':
        this.take(packet, messageId);
        break;
      case 'pubrel':
        // Handles the stored message and then forgets it. If the phone repeats its "pubrel",
        // nothing is found and it just gets another "pubcomp", so the message isn't taken twice.
        this.pending.get(messageId)?.();
        this.pending.delete(messageId);
        this.send({ cmd: 'pubcomp', messageId, reasonCode: 0 });
        break;
      default:
        this.cut();
    }
  }

  private subscribe(topic: string): number {
    if (!this.keeper.mayHear(topic)) return reason.notAuthorized;
    this.topics.add(topic);
    return 0;
  }

  private take({ topic, payload, qos }: IPublishPacket, messageId: number): void {
    const isAllowed = this.keeper.mayWrite(topic);
    const reasonCode = isAllowed ? 0 : reason.notAuthorized;
    const take = () => this.keeper.take(topic, payload as Buffer);
    // With QoS 2 the message waits for "pubrel". If the phone sends it again before that, the same
    // id overwrites the entry and nothing doubles.
    if (isAllowed && qos === 2) this.pending.set(messageId, take);
    else if (isAllowed) take();
    // QoS 0 gets no answer, even when the topic is forbidden. Otherwise the code tells the phone
    // whether the message was allowed.
    if (qos > 0) this.send({ cmd: qos === 2 ? 'pubrec' : 'puback', messageId, reasonCode });
  }
}
