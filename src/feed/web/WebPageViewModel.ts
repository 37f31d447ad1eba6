import { AppException } from '#/data/errors';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';

/** What every web page in a frame may do. Windows that it opens are pages like any other. */
export const webPageRights =
  'allow-scripts allow-forms allow-popups allow-popups-to-escape-sandbox';

export class WebPageViewModel extends PagedListViewModel<string> {
  /** The frame has its page. Browsers tell nothing of the way there. */
  private isLoaded = false;

  constructor(private readonly url: string) {
    super();
  }

  get isLoading(): boolean {
    return !this.isLoaded && this.viewState.state !== 'failed';
  }

  readonly handleFrameLoad = (): void => {
    this.isLoaded = true;
    this.notify();
  };

  /**
   * A frame doesn't tell when its page can't be had, so the app asks first. Other hosts are not
   * asked: they hide their answer from the app, and an address to sign at may work only once.
   */
  protected async load(): Promise<string> {
    const { url } = this;
    this.isLoaded = false;
    const isOwn = new URL(url).origin === location.origin;
    const isThere = isOwn ? await isAnswered(url) : navigator.onLine;
    if (!isThere) throw new AppException('网页打不开，请检查网络后重试');
    return url;
  }
}

const longestSilenceMs = 10_000;

async function isAnswered(url: string): Promise<boolean> {
  const signal = AbortSignal.timeout(longestSilenceMs);
  const response = await fetch(url, { signal }).catch(() => undefined);
  return response?.ok ?? false;
}
