import { getEnvConfig } from '#/data/stores/configDatabase';
import { showConfirmDialog } from '#/widgets/dialog/confirmDialog';

/** Switches between the production backend and the test backend. Each has its own session. */
export async function toggleEnvironment(): Promise<void> {
  const answer = await showConfirmDialog('确认切换环境吗', {
    message: '确认后，需要重新启动APP，可能需要重新登录账号。',
  });
  if (answer === 'left') return;
  const config = getEnvConfig();
  config.envName = config.envName === 'debug' ? 'release' : 'debug';
  await config.save();
  await showConfirmDialog('环境切换成功', {
    message: `新的环境为:${config.envName}，点击确定后请重启应用。`,
    cancelText: '',
  });
  window.location.reload();
}
