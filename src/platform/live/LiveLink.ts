import type { MqttClient } from 'mqtt';
import { Pauses } from '../Pauses';
import { holdAlone } from './holdAlone';

/** A line that leaves two questions without an answer is dead, whatever the phone says of it. */
const beatMs = 3000;
const mostUnansweredPings = 2;
const longestConnectMs = 10_000;

/** What a broker says to a phone whose place another one takes. */
const sessionTakenOver = 0x8e;

interface LiveLinkOptions {
  /** Begins with "ws". */
  url: string;
  /** Two links with the same one throw each other out. */
  clientId: string;
  userName: string;
  password: string;
  receive(topic: string, payload: Uint8Array): void;
  connectionChanged(isConnected: boolean): void;
  writeLog(line: string): void;
}

/**
 * A line to the broker that tells phones what happens. It comes back by itself, with its topics, until it
 * is ended or another phone or browser tab takes its place.
 */
export class LiveLink {
  /** Until it is ended, or loses its place. */
  private run = new AbortController();
  private lastRun = Promise.resolve();
  private readonly pauses = new Pauses();
  private client: MqttClient | undefined;
  private topics: ReadonlySet<string> = new Set();
  private readonly askedTopics = new Set<string>();

  constructor(private readonly options: LiveLinkOptions) {
    this.run.abort();
  }

  /** Also for a link that has lost its place, or waits for its next try. */
  start(): void {
    this.pauses.end();
    if (!this.run.signal.aborted) return;
    const run = new AbortController();
    this.run = run;
    this.lastRun = this.lastRun.then(() => this.keepUp(run));
  }

  end(): void {
    this.run.abort();
    this.pauses.end();
  }

  /** All that the phone wants to hear from now on. */
  setTopics(topics: readonly string[]): void {
    this.topics = new Set(topics);
    this.askForTopics();
  }

  /** Arrives once, or never if the line is down. */
  publish(topic: string, payload: Uint8Array): void {
    this.client?.publish(topic, payload as Buffer, { qos: 2 });
  }

  private async keepUp(run: AbortController): Promise<void> {
    const { signal } = run;
    if (signal.aborted) return;
    const letGo = holdAlone(`peltra live ${this.options.clientId}`, () => run.abort());
    for (let tries = 0; !signal.aborted; tries++) {
      this.options.writeLog('connect');
      const wasConnected = await this.follow(run).catch((error) => {
        this.options.writeLog(`状态错误 ${error}`);
        return false;
      });
      if (wasConnected) tries = 0;
      if (!signal.aborted) await this.pauses.take(tries);
    }
    letGo();
  }

  /** Settles when the line is gone, and tells whether there was one. */
  private async follow(run: AbortController): Promise<boolean> {
    const { connect } = await import('mqtt');
    if (run.signal.aborted) return false;
    const { url, clientId, userName, password, writeLog } = this.options;
    const client = connect(url, {
      protocolVersion: 5,
      clientId,
      username: userName,
      password,
      keepalive: 0,
      connectTimeout: longestConnectMs,
      // Each try is a new client: nothing of an old line is sent or asked for again behind our back.
      reconnectPeriod: 0,
      queueQoSZero: false,
    });
    let unansweredPings = 0;
    let heart: ReturnType<typeof setInterval> | undefined;

    await new Promise<void>((resolve) => {
      // A dead line takes its time to close, and nobody waits for it.
      const cut = () => {
        client.end(true);
        resolve();
      };
      const beat = () => {
        if (unansweredPings === mostUnansweredPings) return cut();
        unansweredPings++;
        client.sendPing();
      };
      run.signal.onabort = cut;
      client.on('close', resolve);
      client.on('error', (error) => writeLog(`状态错误 ${error.message}`));
      client.on('packetreceive', () => {
        unansweredPings = 0;
      });
      client.on('disconnect', ({ reasonCode }) => {
        if (reasonCode === sessionTakenOver) run.abort();
      });
      client.on('connect', () => {
        heart = setInterval(beat, beatMs);
        this.setClient(client);
      });
      client.on('message', (topic, payload) => {
        if (client === this.client) this.options.receive(topic, payload);
      });
    });
    clearInterval(heart);
    const wasConnected = this.client === client;
    this.setClient(undefined);
    return wasConnected;
  }

  private setClient(client: MqttClient | undefined): void {
    if (client === this.client) return;
    this.client = client;
    this.askedTopics.clear();
    this.options.writeLog(client ? 'onConnected' : 'onDisconnected');
    this.askForTopics();
    this.options.connectionChanged(client !== undefined);
  }

  private askForTopics(): void {
    const { client, topics, askedTopics } = this;
    if (!client) return;
    for (const topic of topics) {
      if (askedTopics.has(topic)) continue;
      askedTopics.add(topic);
      this.options.writeLog(`subscribe topic: ${topic}`);
      client.subscribe(topic, { qos: 0 }, (error) => {
        if (!error || client !== this.client) return;
        this.options.writeLog(`${topic}: ${error.message}`);
        askedTopics.delete(topic);
      });
    }
    for (const topic of askedTopics) {
      if (topics.has(topic)) continue;
      askedTopics.delete(topic);
      this.options.writeLog(`unsubscribe topic: ${topic}`);
      client.unsubscribe(topic, (error) => error && this.options.writeLog(error.message));
    }
  }
}
