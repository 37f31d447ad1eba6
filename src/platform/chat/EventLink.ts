import type { RetryBackoff } from '../RetryBackoff';
import type { ChatEventFrame, ChatHello, ChatWelcome } from './chatProtocol';
import type { ChatResult } from './chatTypes';
import { LostStoreError } from './store/ChatDatabase';

/** After two unanswered pings the connection counts as dead, also if the browser reports it as open. */
const pingIntervalMs = 2000;
const maxUnansweredPings = 2;
const greetingTimeoutMs = 10_000;

export interface EventLinkOwner {
  /** Undefined while the service can't be reached. */
  prepareHello(): Promise<ChatHello | undefined>;
  receiveWelcome(welcome: ChatWelcome): Promise<void>;
  /** Returns false when events are missing in between: the link reconnects. */
  receiveEvents(frames: readonly ChatEventFrame[]): Promise<boolean>;
  receiveRefusal(refusal: ChatResult): void;
  connectionChanged(isConnected: boolean): void;
  /** The browser has deleted the database: the owner ends this link. */
  storeLost(): void;
  /** Called after each attempt to connect, successful or not. */
  endTry(): void;
}

type Frame = ChatWelcome | ChatEventFrame | ChatResult | { pong: 1 };

/** The WebSocket for events. Reconnects by itself until `end`. */
export class EventLink {
  isConnected = false;
  private isRunning = false;
  private failedTries = 0;
  private lastRun = Promise.resolve();
  private cut = () => {};
  private pingNow = () => {};

  constructor(
    private readonly url: string,
    private readonly webSocket: typeof WebSocket,
    private readonly backoff: RetryBackoff,
    private readonly owner: EventLinkOwner,
  ) {}

  start(): void {
    if (this.isRunning) return;
    this.isRunning = true;
    this.lastRun = this.lastRun.then(() => this.run());
  }

  end(): void {
    this.isRunning = false;
    this.renew();
  }

  /** Call when the app is in front again. Finds out quickly whether the connection has died meanwhile. */
  check(): void {
    this.pingNow();
    this.backoff.retryNow();
  }

  /** Call when the phone has changed its network: the old connection is dead, but still looks open. */
  renew(): void {
    this.cut();
    // A try that is failing just now doesn't wait yet: its pause must be short.
    this.failedTries = 0;
    this.backoff.retryNow();
  }

  private async run(): Promise<void> {
    for (this.failedTries = 0; this.isRunning; this.failedTries++) {
      const wasConnected = await this.follow().catch((error) => {
        console.warn('chat link:', error);
        return false;
      });
      this.owner.endTry();
      if (!this.isRunning) return;
      if (wasConnected) this.failedTries = 0;
      await this.backoff.wait(this.failedTries);
    }
  }

  /** One connection. Settles when it is closed and all received events are stored. */
  private async follow(): Promise<boolean> {
    const hello = await this.owner.prepareHello();
    if (!hello || !this.isRunning) return false;
    const socket = new this.webSocket(this.url);
    let unansweredPings = 0;
    let events: ChatEventFrame[] = [];
    let work = Promise.resolve();
    let wasConnected = false;
    let canStore = true;

    const gone = new Promise<void>((resolve) => {
      // Don't wait for `onclose`: closing a dead connection can take minutes.
      this.cut = () => {
        socket.onmessage = null;
        socket.close();
        resolve();
      };
      socket.onclose = () => resolve();
      socket.onerror = () => resolve();
    });

    const enqueue = (step: () => Promise<void>) => {
      work = work.then(step).catch((error) => {
        console.warn('chat events not taken:', error);
        canStore = false;
        if (error instanceof LostStoreError) this.owner.storeLost();
        this.cut();
      });
    };
    const greet = async (welcome: ChatWelcome) => {
      await this.owner.receiveWelcome(welcome);
      wasConnected = true;
      this.setConnected(true);
    };
    /** Handles all waiting events in one batch: after a long absence there are thousands. */
    const takeEvents = async () => {
      const taken = events;
      events = [];
      if (!(await this.owner.receiveEvents(taken))) this.cut();
    };

    socket.onopen = () => socket.send(JSON.stringify(hello));
    socket.onmessage = ({ data }) => {
      unansweredPings = 0;
      const frame = JSON.parse(data) as Frame;
      if ('event' in frame) {
        if (events.push(frame) === 1) enqueue(takeEvents);
      } else if ('log' in frame) {
        enqueue(() => greet(frame));
      } else if ('code' in frame) {
        this.owner.receiveRefusal(frame);
        this.cut();
      }
    };
    const greeting = setTimeout(() => wasConnected || this.cut(), greetingTimeoutMs);
    const ping = () => {
      if (!wasConnected) return;
      if (unansweredPings === maxUnansweredPings) return this.cut();
      unansweredPings++;
      socket.send('{"ping":1}');
    };
    let pingTimer = setInterval(ping, pingIntervalMs);
    this.pingNow = () => {
      clearInterval(pingTimer);
      unansweredPings = maxUnansweredPings - 1;
      ping();
      pingTimer = setInterval(ping, pingIntervalMs);
    };

    await gone;
    clearTimeout(greeting);
    this.pingNow = () => {};
    clearInterval(pingTimer);
    await work;
    this.setConnected(false);
    // Reconnecting doesn't help a phone that can't store: keep the backoff growing.
    return wasConnected && canStore;
  }

  private setConnected(isConnected: boolean): void {
    if (isConnected === this.isConnected) return;
    this.isConnected = isConnected;
    // Also wakes the calls that wait for a retry.
    if (isConnected) this.backoff.retryNow();
    this.owner.connectionChanged(isConnected);
  }
}
