import { AppException } from '#/data/errors';
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';

/** The `sandbox` permissions of all frames. Windows that a page opens have no restrictions. */
export const webPageRights =
  'allow-scripts allow-forms allow-popups allow-popups-to-escape-sandbox';

const answerTimeoutMs = 10_000;

/** Far more than a page needs. A flood of messages slows the app down, even if no handler reads them. */
const maxMessagesPerSecond = 200;

export class WebPageViewModel extends PagedListViewModel<string> {
  /** The page isn't on one of the product's own servers. */
  readonly isForeign: boolean;
  /** The page isn't loaded before the user has agreed. */
  needsConsent: boolean;
  /** `late`: no `load` event yet, but the page may still load, or be partly visible. */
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
   * Checks the URL first, since a failed load in a frame can't be detected. Doesn't check foreign hosts: a URL for
   * signing may work only once.
   */
  protected async load(): Promise<string> {
    const { url, isForeign } = this;
    this.setFrame('loading');
    const isThere = isForeign ? navigator.onLine : await isAnswered(url);
    if (!isThere) throw new AppException('网页打不开，请检查网络后重试');
    if (!isForeign) return url;
    this.silenceTimer = setTimeout(() => this.setFrame('late'), answerTimeoutMs);
    // The app can only show https pages in a frame.
    return url.replace(/^http:/, 'https:');
  }

  private readonly countMessage = ({ source, timeStamp }: MessageEvent): void => {
    if (!source || source !== this.frameElement?.contentWindow) return;
    const second = Math.floor(timeStamp / 1000);
    const count = second === this.messages.second ? this.messages.count + 1 : 1;
    this.messages = { second, count };
    // The error view replaces the frame, which stops the page.
    if (count > maxMessagesPerSecond) this.setViewStateFailed('这个网页出了问题，已经停下');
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
    // An opaque response of another server is enough to know that it answers.
    mode: isSameOrigin ? 'cors' : 'no-cors',
    signal: AbortSignal.timeout(answerTimeoutMs),
  }).catch(() => undefined);
  return response?.ok || response?.type === 'opaque';
}
