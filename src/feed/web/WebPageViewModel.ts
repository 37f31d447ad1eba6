import { AppException } from '#/data/errors';
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';

/** What every web page in a frame may do. Windows that it opens are pages like any other. */
export const webPageRights =
  'allow-scripts allow-forms allow-popups allow-popups-to-escape-sandbox';

const longestSilenceMs = 10_000;

/** Far more than a page needs. A flood holds up the app even when nobody reads it. */
const mostMessagesPerSecond = 200;

export class WebPageViewModel extends PagedListViewModel<string> {
  /** The page is on none of the product's own servers. */
  readonly isForeign: boolean;
  /** Nothing is fetched before the person has agreed. */
  needsConsent: boolean;
  /** `late`: it may still come, and part of it may be there. Browsers tell nothing of the way. */
  private frame: 'loading' | 'late' | 'loaded' = 'loading';
  private silenceTimer: ReturnType<typeof setTimeout> | undefined;
  private frameElement: HTMLIFrameElement | null = null;
  private messages = { second: 0, count: 0 };

  constructor(
    readonly url: string,
    isFromOutside: boolean,
  ) {
    super();
    this.isForeign = !getService(AppShellService).isOwnWebPage(url);
    this.needsConsent = this.isForeign && isFromOutside;
  }

  override onStart(): void {
    this.track(() => clearTimeout(this.silenceTimer));
    window.addEventListener('message', this.countMessage);
    this.track(() => window.removeEventListener('message', this.countMessage));
    if (!this.needsConsent) super.onStart();
  }

  get isLoading(): boolean {
    return this.frame === 'loading' && this.viewState.state !== 'failed';
  }

  get isLate(): boolean {
    return this.frame === 'late';
  }

  readonly agree = (): Promise<void> => {
    this.needsConsent = false;
    return this.reloadViewState();
  };

  readonly holdFrame = (frame: HTMLIFrameElement | null): void => {
    this.frameElement = frame;
  };

  readonly handleFrameLoad = (): void => this.setFrame('loaded');

  /**
   * A frame doesn't tell when its page can't be had, so the app asks first. Foreign hosts are not
   * asked: an address to sign at may work only once.
   */
  protected async load(): Promise<string> {
    const { url, isForeign } = this;
    this.setFrame('loading');
    const isThere = isForeign ? navigator.onLine : await isAnswered(url);
    if (!isThere) throw new AppException('网页打不开，请检查网络后重试');
    if (!isForeign) return url;
    this.silenceTimer = setTimeout(() => this.setFrame('late'), longestSilenceMs);
    // Nothing else can be framed.
    return url.replace(/^http:/, 'https:');
  }

  private readonly countMessage = ({ source, timeStamp }: MessageEvent): void => {
    if (!source || source !== this.frameElement?.contentWindow) return;
    const second = Math.floor(timeStamp / 1000);
    const count = second === this.messages.second ? this.messages.count + 1 : 1;
    this.messages = { second, count };
    // What is shown in the frame's place ends the page in it.
    if (count > mostMessagesPerSecond) this.setViewStateFailed('这个网页出了问题，已经停下');
  };

  private setFrame(frame: typeof this.frame): void {
    clearTimeout(this.silenceTimer);
    this.frame = frame;
    this.notify();
  }
}

async function isAnswered(url: string): Promise<boolean> {
  const isSameOrigin = new URL(url).origin === location.origin;
  const response = await fetch(url, {
    // Another server of the product hides its answer from the app, but not that there is one.
    mode: isSameOrigin ? 'cors' : 'no-cors',
    signal: AbortSignal.timeout(longestSilenceMs),
  }).catch(() => undefined);
  return response?.ok || response?.type === 'opaque';
}
