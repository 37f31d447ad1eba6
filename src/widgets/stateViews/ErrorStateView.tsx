/*
 * Turns a failure into a `StateView`, choosing picture and wording by its code. A network failure
 * is also retried when the phone is online again; others wait for the button.
 */
import { ErrorCode } from '#/data/errors';
import commonErrorUrl from '#/navigation/assets/error_common.svg';
import networkErrorUrl from '../assets/error_network.svg';
import { StateView } from './StateView';
import { useRetryOnline } from './useRetryOnline';

interface ErrorStateViewProps {
  failure: { code: string; message?: string | undefined };
  onRetry?: () => unknown;
}

export function ErrorStateView({ failure, onRetry }: ErrorStateViewProps) {
  const isNetworkFailure = failure.code === ErrorCode.network;
  useRetryOnline(isNetworkFailure ? onRetry : undefined);
  // For other failures, a missing message becomes '未知错误', but an empty one gives way to this hint.
  const hint = isNetworkFailure
    ? '检查你的网络连接权限及当前网络状态'
    : '信息量太大，给我点时间准备下嘛~';
  return (
    <StateView
      picture={isNetworkFailure ? networkErrorUrl : commonErrorUrl}
      title={isNetworkFailure ? '网络连接失败' : '页面加载失败'}
      message={isNetworkFailure ? hint : (failure.message ?? '未知错误') || hint}
      onAction={onRetry}
    />
  );
}
