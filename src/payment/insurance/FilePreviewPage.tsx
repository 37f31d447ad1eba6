import type { PDFDocumentProxy } from 'pdfjs-dist/legacy/build/pdf.mjs';
import { ForeignAddressQuestion } from '#/feed/shared/ForeignAddressQuestion';
import errorUrl from '#/navigation/assets/error_common.svg';
import type { PageProps } from '#/navigation/routeDef';
import { AppShellService } from '#/services/appShell';
import { getService } from '#/services/locator';
import { Page } from '#/widgets/controls/Page';
import { StateView } from '#/widgets/stateViews/StateView';
import { useRetryOnline } from '#/widgets/stateViews/useRetryOnline';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import type { FilePreviewRouteArgs, FilePreviewSource } from '../routes';
import styles from './filePreview.module.css';
import { PdfPage } from './PdfPage';
import { PdfReader } from './PdfReader';

class FilePreviewViewModel extends PagedListViewModel<PDFDocumentProxy> {
  /** While true, nothing is fetched: the person has to agree first. */
  needsConsent: boolean;

  constructor(
    private readonly url: string,
    /** True if the URL comes from outside the app and its host isn't one of ours. */
    readonly isForeign: boolean,
  ) {
    super();
    this.needsConsent = isForeign;
  }

  override onStart(): void {
    if (!this.needsConsent) super.onStart();
  }

  readonly agree = (): Promise<void> => {
    this.needsConsent = false;
    return this.reloadViewState();
  };

  protected async load(): Promise<PDFDocumentProxy> {
    // Start the worker now, so that it is ready when the file arrives.
    const reader = this.track(new PdfReader());
    const response = await fetch(this.url);
    if (!response.ok) throw new Error(`The file answered ${response.status}`);
    return reader.open(await response.arrayBuffer());
  }
}

/** Phones can't show a PDF inside a page, so the app draws it. */
export default function FilePreviewPage({
  args: { filePath, isFromOutside },
}: PageProps<FilePreviewRouteArgs & FilePreviewSource>) {
  const model = usePageViewModel(() => {
    const isOwn = getService(AppShellService).isOwnWebPage(filePath);
    return new FilePreviewViewModel(filePath, isFromOutside && !isOwn);
  });
  if (model.needsConsent) {
    return (
      <Page>
        <ForeignAddressQuestion url={filePath} onAgree={model.agree} />
      </Page>
    );
  }
  return (
    <Page title={model.isForeign ? new URL(filePath).host : '保单详情'}>
      <ViewModelHost
        model={model}
        error={<OpenInBrowserView url={filePath} onRetry={model.reloadViewState} />}
      >
        {(document) => (
          <div className={styles.pages}>
            {Array.from({ length: document.numPages }, (_, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: pages are known by their number
              <PdfPage key={index} document={document} number={index + 1} />
            ))}
          </div>
        )}
      </ViewModelHost>
    </Page>
  );
}

/** Offers the browser: some insurers' servers don't let the app fetch their files. */
function OpenInBrowserView({ url, onRetry }: { url: string; onRetry: () => unknown }) {
  useRetryOnline(onRetry);
  return (
    <StateView
      picture={errorUrl}
      title="保单没有加载出来"
      message="可以在浏览器里打开它"
      buttonText="在浏览器打开"
      onAction={() => void window.open(url, '_blank', 'noopener,noreferrer')}
    />
  );
}
