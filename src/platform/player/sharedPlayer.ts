import {
  idlePlayerState,
  type MediaPlayerState,
  type PlayerMediaSource,
  readPlayerState,
} from './playerState';

const changes = [
  'emptied',
  'loadedmetadata',
  'durationchange',
  'canplay',
  'play',
  'playing',
  'pause',
  'waiting',
  'timeupdate',
  'seeked',
  'ended',
  'error',
];

/**
 * The only player of the app: a new source stops the one before. Phones allow sound only in an element that the user
 * has started, so one element plays all sources. Read the state from the element, not from its events, which may belong
 * to an earlier source.
 */
class SharedMediaPlayerService {
  private element: HTMLVideoElement | undefined;
  private source: PlayerMediaSource | undefined;
  private state = idlePlayerState;
  private readonly listeners = new Set<() => void>();

  readonly getState = (): MediaPlayerState => this.state;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  };

  /** The `<video>` element. The page that plays a video puts it into its layout. */
  getView(): HTMLVideoElement {
    if (this.element) return this.element;
    const element = document.createElement('video');
    element.playsInline = true;
    for (const change of changes) element.addEventListener(change, this.update);
    this.element = element;
    return element;
  }

  /** Keeps the position when this source is already set, unless it has failed. */
  setSource(source: PlayerMediaSource): void {
    if (!source.url) return;
    if (this.holds(source.url) && this.state.status !== 'error') return;
    this.source = source;
    this.getView().src = source.url;
    this.update();
  }

  holds(url: string): boolean {
    return this.source?.url === url;
  }

  async play(): Promise<void> {
    if (!this.source || !this.element) return;
    try {
      await this.element.play();
    } catch (error) {
      // Ignore other errors: the element reports a bad source itself, and a pause during the start rejects, too.
      const isBlocked = error instanceof DOMException && error.name === 'NotAllowedError';
      if (isBlocked) console.info('the browser waits for a tap before it plays');
    }
  }

  /** A sound is also set back to its start. */
  readonly pause = (): void => {
    if (!this.element) return;
    this.element.pause();
    if (this.source?.mediaType === 'audio') this.element.currentTime = 0;
  };

  toggle(): void {
    if (this.element?.paused === false) this.pause();
    else this.play();
  }

  seek(position: number): void {
    if (!this.element) return;
    this.element.currentTime = position;
    this.update();
  }

  /** Removes the source and frees its buffer. */
  release(): void {
    this.source = undefined;
    this.element?.removeAttribute('src');
    this.element?.load();
    this.update();
  }

  private readonly update = (): void => {
    this.state =
      this.element && this.source ? readPlayerState(this.element, this.source) : idlePlayerState;
    for (const listener of this.listeners) listener();
  };
}

export const sharedPlayer = new SharedMediaPlayerService();
