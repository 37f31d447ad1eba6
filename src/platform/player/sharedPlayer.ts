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
 * The one player of the app: whoever plays something takes it from whoever played before.
 *
 * Phones let an element play with sound once the person has started it, so that a single element
 * serves all sources. Its state is read from the element itself: an event that a former source has
 * left behind tells nothing about it.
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

  /** The element that shows the video; the page that plays one puts it into its place. */
  getView(): HTMLVideoElement {
    if (this.element) return this.element;
    const element = document.createElement('video');
    element.playsInline = true;
    for (const change of changes) element.addEventListener(change, this.update);
    this.element = element;
    return element;
  }

  /** The source that is set already goes on from where it is, unless it has failed. */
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
      // The source itself reports why it can't be played, and a pause may come before the start.
      const isBlocked = error instanceof DOMException && error.name === 'NotAllowedError';
      if (isBlocked) console.info('the browser waits for a tap before it plays');
    }
  }

  /** A sound starts from its beginning when it is played again. */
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

  /** Lets go of the source and of what has been loaded of it. */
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
