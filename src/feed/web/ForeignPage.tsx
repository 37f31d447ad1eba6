import type { ReactNode } from 'react';
import { PageTitle } from '#/navigation/PageTitle';
import { Page } from '#/widgets/controls/Page';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { PillButton } from '#/widgets/controls/PillButton';
import { ForeignAddressQuestion } from '../shared/ForeignAddressQuestion';
import type { WebPageViewModel } from './WebPageViewModel';
import styles from './webPages.module.css';

/**
 * The frame around a page of another host. Shows the host's name above it, since the link's title may be false, and a
 * link to the browser below it, since an error in a frame can't be detected.
 */
export function ForeignPage({ model, children }: { model: WebPageViewModel; children: ReactNode }) {
  if (model.needsConsent) {
    return (
      <Page className={styles.page}>
        <ForeignAddressQuestion url={model.url} onAgree={model.agree} />
      </Page>
    );
  }
  const { host } = new URL(model.url);
  return (
    <Page
      className={styles.page}
      bar={
        <PageAppBar
          title={
            <PageTitle className={styles.host}>
              <bdi>{host}</bdi>
            </PageTitle>
          }
        />
      }
      footer={
        <div className={styles.wayOn}>
          <p role="status" data-late={model.isLate}>
            {model.isLate ? '网页迟迟没有回应' : '外部网页'}
          </p>
          <PillButton size="small" tone="plain" onClick={() => model.reloadViewState()}>
            重新加载
          </PillButton>
          <PillButton size="small" tone="plain" onClick={() => openInBrowser(model.url)}>
            在浏览器打开
          </PillButton>
        </div>
      }
    >
      {children}
    </Page>
  );
}

function openInBrowser(url: string): void {
  window.open(url, '_blank', 'noopener,noreferrer');
}
