import { useEffect, useState } from 'react';
import { AppException } from '#/data/errors';
import { describeRpcError } from '#/data/viewState';
import { ValueNotifier } from '#/services/notifier';
import { buildSuccessToastOptions } from '#/widgets/toast/successToast';
import { showTextToast, showToastWithOptions } from '#/widgets/toast/toasts';
import { useValue } from '#/widgets/viewModel/hooks';
import {
  downloadOfflineRoute,
  isRouteDownloaded,
  offlineRoutesChange,
} from '../shared/offlineRoutes';

const stepMs = 50;
const stepPercent = 5;
/** The real progress isn't known. The bar stops here until the download has ended. */
const restingPercent = 95;

/**
 * The progress in percent, by the id of the route. 0 until the user has answered the question about mobile data.
 * Downloads continue when the page is closed.
 */
const running = new ValueNotifier<ReadonlyMap<string, number>>(new Map());

function setProgress(routeId: string, percent: number | undefined): void {
  const next = new Map(running.getValue());
  if (percent === undefined) next.delete(routeId);
  else next.set(routeId, percent);
  running.setValue(next);
}

/** Does nothing if the route is being downloaded already. */
export async function startRouteDownload(routeId: string): Promise<void> {
  if (!routeId || running.getValue().has(routeId)) return;
  setProgress(routeId, 0);
  let timer: ReturnType<typeof setInterval> | undefined;
  const showProgress = () => {
    const percent = running.getValue().get(routeId) ?? 0;
    if (percent < restingPercent) setProgress(routeId, percent + stepPercent);
  };
  try {
    const hasMaps = await downloadOfflineRoute(routeId, () => {
      timer = setInterval(showProgress, stepMs);
    });
    const hint = hasMaps ? '可在「我的」→「我的路线」查看' : '没有下载离线地图，无网络时只显示轨迹';
    showToastWithOptions(buildSuccessToastOptions('下载成功', hint));
  } catch (error) {
    showTextToast(describeFailure(error));
  } finally {
    clearInterval(timer);
    setProgress(routeId, undefined);
  }
}

function describeFailure(error: unknown): string {
  if (error instanceof AppException) return describeRpcError(error);
  console.debug('route not downloaded:', error);
  const isFull = error instanceof DOMException && error.name === 'QuotaExceededError';
  return isFull ? '手机空间不足，没有下载成功' : '没有下载成功，请检查网络后重试';
}

/** In percent. Undefined while the route isn't being downloaded. */
export const useDownloadProgress = (routeId: string): number | undefined =>
  useValue(running).get(routeId);

/** Returns false until the phone's storage has been read. */
export function useIsRouteDownloaded(routeId: string): boolean {
  const [downloadedId, setDownloadedId] = useState<string>();
  useEffect(() => {
    let isOver = false;
    const ask = async () => {
      const isDownloaded = await isRouteDownloaded(routeId).catch(() => false);
      if (!isOver) setDownloadedId(isDownloaded ? routeId : undefined);
    };
    void ask();
    const stopListening = offlineRoutesChange.add(ask);
    return () => {
      isOver = true;
      stopListening();
    };
  }, [routeId]);
  return downloadedId === routeId;
}
