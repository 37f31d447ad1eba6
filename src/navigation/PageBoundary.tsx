import { Component, type ReactNode } from 'react';
import { PageErrorView } from './PageErrorView';

/** Shows an error in place of a page that throws. The other pages keep working. */
export class PageBoundary extends Component<{ children: ReactNode }, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  /** Preact doesn't log the error. */
  override componentDidCatch(error: unknown) {
    console.error(error);
  }

  override render() {
    if (!this.state.hasFailed) return this.props.children;
    return <PageErrorView onRetry={() => this.setState({ hasFailed: false })} />;
  }
}
