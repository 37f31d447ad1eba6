import type { Pauses } from '../Pauses';
import type { ChatEventFrame, ChatHello, ChatWelcome } from './chatProtocol';
import type { ChatResult } from './chatTypes';
import { LostStoreError } from './store/ChatDatabase';

/** A line that leaves two questions without an answer is dead, whatever the phone says of it. */
const beatMs = 2000;
const mostUnansweredPings = 2;
/** The first word takes longer on a slow network. */
const longestGreetingMs = 10_000;

export interface EventLinkOwner {
  /** None while the service can't be reached. */
  prepareHello(): Promise<ChatHello | undefined>;
  receiveWelcome(welcome: ChatWelcome): Promise<void>;
  /** False when they don't join on to those before: then the link begins anew. */
  receiveEvents(frames: readonly ChatEventFrame[]): Promise<boolean>;
  receiveRefusal(refusal: ChatResult): void;
  connectionChanged(isConnected: boolean): void;
  /** Nothing can be kept any more: the link ends with what it belongs to. */
  storeLost(): void;
  /** Whatever came of it. */
  endTry(): void;
}

type Frame = ChatWelcome | ChatEventFrame | ChatResult | { pong: 1 };

/** The line over which the service tells what happens. It comes back by itself until it is ended. */
export class EventLink {
  isConnected = false;
  private isRunning = false;
  private lastRun = Promise.resolve();
  private cut = () => {};
  private hurryHeart = () => {};

  constructor(
    private readonly url: string,
    private readonly webSocket: typeof WebSocket,
    private readonly pauses: Pauses,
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

  /** For somebody who has just come back to the app: whether the line has died meanwhile shows soon. */
  check(): void {
    this.hurryHeart();
    this.pauses.end();
  }

  /** For a phone that has changed its network: the old line is dead and doesn't know. */
  renew(): void {
    this.cut();
    this.pauses.end();
  }

  private async run(): Promise<void> {
    for (let tries = 0; this.isRunning; tries++) {
      const wasConnected = await this.follow().catch((error) => {
        console.warn('chat link:', error);
        return false;
      });
      this.owner.endTry();
      if (!this.isRunning) return;
      if (wasConnected) tries = 0;
      await this.pauses.take(tries);
    }
  }

  /** Settles when the line is gone and all that came over it is stored. */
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
      // A dead line takes its time to close, and nobody waits for it.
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
    /** All that have come meanwhile go together: after a long absence there are thousands. */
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
    const greeting = setTimeout(() => wasConnected || this.cut(), longestGreetingMs);
    const beat = () => {
      if (!wasConnected) return;
      if (unansweredPings === mostUnansweredPings) return this.cut();
      unansweredPings++;
      socket.send('{"ping":1}');
    };
    let heart = setInterval(beat, beatMs);
    this.hurryHeart = () => {
      clearInterval(heart);
      unansweredPings = mostUnansweredPings - 1;
      beat();
      heart = setInterval(beat, beatMs);
    };

    await gone;
    clearTimeout(greeting);
    this.hurryHeart = () => {};
    clearInterval(heart);
    await work;
    this.setConnected(false);
    // The next try doesn't mend a phone that stores nothing: the pauses grow.
    return wasConnected && canStore;
  }

  private setConnected(isConnected: boolean): void {
    if (isConnected === this.isConnected) return;
    this.isConnected = isConnected;
    // Whatever waits for another try can go now.
    if (isConnected) this.pauses.end();
    this.owner.connectionChanged(isConnected);
  }
}
