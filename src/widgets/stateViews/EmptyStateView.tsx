/*
 * Gives `StateView` the empty picture and a default title; `buttonText` has no effect without
 * `onAction`.
 */
import emptyUrl from '../assets/empty.svg';
import { StateView } from './StateView';

interface EmptyStateViewProps {
  title?: string;
  message?: string;
  buttonText?: string;
  onAction?: () => unknown;
}

export function EmptyStateView({ title = '暂无数据', ...rest }: EmptyStateViewProps) {
  return <StateView picture={emptyUrl} title={title} {...rest} />;
}
