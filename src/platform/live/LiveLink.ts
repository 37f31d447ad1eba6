import type { MqttClient } from 'mqtt';
import { RetryBackoff } from '../RetryBackoff';
import { stealTabLock } from './stealTabLock';

/** After two unanswered pings the connection counts as dead, also if the browser reports it as open. */
const pingIntervalMs = 3000;
const maxUnansweredPings = 2;
const connectTimeoutMs = 10_000;

/** The MQTT reason code for a client that was replaced by another one with the same id. */
const sessionTakenOver = 0x8e;

interface LiveLinkOptions {
  /** Begins with "ws". */
  url: string;
  /** The broker disconnects the older of two clients with the same id. */
  clientId: string;
  userName: string;
  password: string;
  receive(topic: string, payload: Uint8Array): void;
  connectionChanged(isConnected: boolean): void;
  writeLog(line: string): void;
}

/**
 * The MQTT connection for live events. Reconnects and subscribes again by itself, until `end` or until another phone
 * or browser tab takes over.
 */
export class LiveLink {
  /** Aborted by `end`, and when another phone or tab takes over. */
  private run = new AbortController();
  private lastRun = Promise.resolve();
  private readonly backoff = new RetryBackoff();
  private client: MqttClient | undefined;
  private topics: ReadonlySet<string> = new Set();
  private readonly askedTopics = new Set<string>();

  constructor(private readonly options: LiveLinkOptions) {
    this.run.abort();
  }

  /** Also takes over again from another phone or tab, and retries at once. */
  start(): void {
    this.backoff.retryNow();
    if (!this.run.signal.aborted) return;
    const run = new AbortController();
    this.run = run;
    this.lastRun = this.lastRun.then(() => this.keepUp(run));
  }

  end(): void {
    this.run.abort();
    this.backoff.retryNow();
  }

  /** Replaces all subscriptions. */
  setTopics(topics: readonly string[]): void {
    this.topics = new Set(topics);
    this.askForTopics();
  }

  /** Delivered exactly once, or never when disconnected. */
  publish(topic: string, payload: Uint8Array): void {
    this.client?.publish(topic, payload as Buffer, { qos: 2 });
  }

  private async keepUp(run: AbortController): Promise<void> {
    const { signal } = run;
    if (signal.aborted) return;
    const letGo = stealTabLock(`peltra live ${this.options.clientId}`, () => run.abort());
    for (let tries = 0; !signal.aborted; tries++) {
      this.options.writeLog('connect');
      const wasConnected = await this.follow(run).catch((error) => {
        this.options.writeLog(`状态错误 ${error}`);
        return false;
      });
      if (wasConnected) tries = 0;
      if (!signal.aborted) await this.backoff.wait(tries);
    }
    letGo();
  }

  /** One connection. Settles when it is closed; true if it was established. */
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
      connectTimeout: connectTimeoutMs,
      // Each attempt uses a new client, so that the library repeats nothing from an old connection.
      reconnectPeriod: 0,
      queueQoSZero: false,
    });
    let unansweredPings = 0;
    let pingTimer: ReturnType<typeof setInterval> | undefined;

    await new Promise<void>((resolve) => {
      // Don't wait for the close event: closing a dead connection can take minutes.
      const cut = () => {
        client.end(true);
        resolve();
      };
      const ping = () => {
        if (unansweredPings === maxUnansweredPings) return cut();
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
        pingTimer = setInterval(ping, pingIntervalMs);
        this.setClient(client);
      });
      client.on('message', (topic, payload) => {
        if (client === this.client) this.options.receive(topic, payload);
      });
    });
    clearInterval(pingTimer);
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
