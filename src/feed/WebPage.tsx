import { useState } from 'react';
import { AppException } from '#/data/errors';
import type { PageProps } from '#/navigation/routeDef';
import { Page } from '#/widgets/controls/Page';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { LoadingView } from '#/widgets/stateViews/LoadingView';
import { usePageViewModel } from '#/widgets/viewModel/hooks';
import { PagedListViewModel } from '#/widgets/viewModel/PagedListViewModel';
import { ViewModelHost } from '#/widgets/viewModel/ViewModelHost';
import type { WebPageTitleArgs } from './routes';
import styles from './webPage.module.css';

class WebPageViewModel extends PagedListViewModel<string> {
  constructor(private readonly url: string) {
    super();
  }

  /** A frame doesn't tell when its page can't be had, so the app asks first. */
  protected async load(): Promise<string> {
    const request = fetch(this.url, { mode: 'no-cors', credentials: 'omit' });
    const response = await request.catch(() => undefined);
    // Other hosts don't let the app see how they answered.
    if (response?.ok || response?.type === 'opaque') return this.url;
    throw new AppException('网页打不开，请检查网络后重试');
  }
}

export default function WebPage({ args }: PageProps<WebPageTitleArgs>) {
  const model = usePageViewModel(() => new WebPageViewModel(args.url));
  return (
    <Page className={styles.page} bar={<PageAppBar title={args.title} />}>
      <ViewModelHost model={model}>
        {(url) => <WebFrame title={args.title} url={url} />}
      </ViewModelHost>
    </Page>
  );
}

function WebFrame({ title, url }: { title: string; url: string }) {
  const [isLoading, setIsLoading] = useState(true);
  return (
    <>
      {isLoading && <LoadingView />}
      {/* Without an origin of its own the page can't reach into the app. */}
      <iframe
        className={styles.web}
        title={title}
        src={url}
        sandbox="allow-scripts allow-forms allow-popups"
        hidden={isLoading}
        onLoad={() => setIsLoading(false)}
      />
    </>
  );
}
