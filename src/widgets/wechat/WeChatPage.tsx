/*
 * Connects an iframe to WeChat for one request and passes the response on as the answer of the
 * overlay. A loading page is shown until the connection reports that it is ready.
 */
import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { connectToWeChat } from '#/platform/wechat/weChatHost';
import type { WeChatRequest, WeChatResponse } from '#/platform/wechat/weChatRequest';
import { Page } from '../controls/Page';
import { useAnswer } from '../dialog/useAnswer';
import { LoadingView } from '../stateViews/LoadingView';
import styles from './weChatPage.module.css';

/** WeChat in a frame above the app. A new window could be blocked by the browser, and back closes the frame. */
export function WeChatPage({ request }: { request: WeChatRequest }) {
  const frame = useRef<HTMLIFrameElement>(null);
  const [isReady, setIsReady] = useState(false);
  // As an effect event, it stays out of the dependencies below, so a new render doesn't connect
  // again.
  const onResponse = useEffectEvent(useAnswer<WeChatResponse>());

  useLayoutEffect(() => {
    if (!frame.current) return;
    return connectToWeChat(frame.current, request, {
      onReady: () => setIsReady(true),
      onResponse: (response) => onResponse(response),
    });
  }, [request]);
  // Waits for the render that shows the frame, since a hidden element can't take the focus.
  useLayoutEffect(() => {
    if (isReady) frame.current?.focus();
  }, [isReady]);

  return (
    <>
      {!isReady && (
        <Page title="微信">
          <LoadingView />
        </Page>
      )}
      <iframe ref={frame} className={styles.frame} title="微信" hidden={!isReady} />
    </>
  );
}
