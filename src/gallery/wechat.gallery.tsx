import { useEffect, useState } from 'react';
import { getAuthConfig } from '#/data/stores/configDatabase';
import { buildMiniProgramPath } from '#/navigation/miniProgramPath';
import { WeChatBindingRow } from '#/profile/account/WeChatBindingRow';
import { messageToProtoJson } from '#/proto/fieldNumberJson';
import { LoginResponseSchema } from '#/proto/gen/peltra/auth_pb';
import { PillButton } from '#/widgets/controls/PillButton';
import { ShareWays } from '#/widgets/poster/ShareWays';
import { showTextToast } from '#/widgets/toast/toasts';
import {
  openWeChatApp,
  openWeChatMiniProgram,
  sendWeChatRequest,
  shareFileToWeChat,
  shareImageToWeChat,
} from '#/widgets/wechat/weChat';
import styles from './gallery.module.css';
import { pictures } from './samples';
import { logInToSandbox } from './sandboxSession';

async function logIn(): Promise<void> {
  const loginResponse = await logInToSandbox();
  getAuthConfig().loginResponseJson = messageToProtoJson(LoginResponseSchema, loginResponse);
}

function Account() {
  const [isLoggedIn, setIsLoggedIn] = useState(false);
  useEffect(() => {
    logIn().then(() => setIsLoggedIn(true));
  }, []);
  return isLoggedIn && <WeChatBindingRow />;
}

async function drawPoster(): Promise<Blob> {
  const canvas = new OffscreenCanvas(600, 800);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('no canvas to draw on');
  context.fillStyle = 'springgreen';
  context.fillRect(0, 0, 600, 800);
  return canvas.convertToBlob({ type: 'image/jpeg' });
}

const requests = {
  分享网页: () =>
    sendWeChatRequest({
      type: 'shareWebPage',
      url: `${location.origin}/agreements/privacy`,
      title: '龙井村到九溪，十公里看茶山',
      description: '周六早上八点出发，新手也能走完',
      thumbnail: pictures.wide,
    }),
  邀请教练: () =>
    sendWeChatRequest({
      type: 'shareMiniProgram',
      path: buildMiniProgramPath('packages/club/pages/coach/invite/index', { club: '山野' }),
      title: '山野邀请你成为教练',
      thumbnail: pictures.wide,
    }),
  分享海报: async () => shareImageToWeChat(await drawPoster(), 'chat'),
  发朋友圈: async () => shareImageToWeChat(await drawPoster(), 'timeline'),
  发送日志: () => shareFileToWeChat(new Blob(['08:00 出发'])),
  打开小程序: () =>
    openWeChatMiniProgram(buildMiniProgramPath('pages/profile/index', { userId: 'u1001' })),
  打开微信: openWeChatApp,
};

export const examples = {
  WeChatBindingRow: <Account />,
  'sendWeChatRequest and its friends': (
    <div className={styles.row}>
      {Object.entries(requests).map(([name, send]) => (
        <PillButton key={name} size="small" tone="plain" onClick={send}>
          {name}
        </PillButton>
      ))}
    </div>
  ),
  ShareWays: <ShareWays saveText="保存海报" onChoose={showTextToast} />,
  'ShareWays on a dark page': (
    <div style={{ background: 'var(--color-ink)' }}>
      <ShareWays saveText="保存本地" isOnInk onChoose={showTextToast} />
    </div>
  ),
};
