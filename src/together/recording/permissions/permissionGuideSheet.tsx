/*
 * Explains a missing permission in a bottom sheet and then asks for it. One table holds the texts
 * and the action of each kind; the sheet shows them, runs the action on a tap and answers its
 * caller when it is done. The settings page uses the same actions without the sheet.
 */
import { Footprints, type LucideIcon, MapPin, Satellite } from 'lucide-react';
import { useId } from 'react';
import { askForSteps, isStepRefusalKept } from '#/platform/steps/stepCounter';
import { PillButton } from '#/widgets/controls/PillButton';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { requestExplainedPermission } from '#/widgets/permission/appPermissions';
import { listSettingsSteps, showSettingsSteps } from '#/widgets/permission/permissionDialog';
import { pushSheet, Sheet } from '#/widgets/sheet/Sheet';
import styles from './permissionGuideSheet.module.css';

export type PermissionGuideKind = 'location' | 'gps' | 'sport';

interface PermissionGuide {
  icon: LucideIcon;
  title: string;
  text: string;
  button: string;
  /** Called during a tap, so it may open a permission prompt. */
  allow: () => Promise<unknown>;
}

export const permissionGuides: Record<PermissionGuideKind, PermissionGuide> = {
  location: {
    icon: MapPin,
    title: '开启位置权限',
    text: '为更好记录你的运动轨迹，需要获取定位信号及天气信息，此功能需授权「设备位置信息」',
    button: '去设置',
    allow: () => requestExplainedPermission('location'),
  },
  gps: {
    icon: Satellite,
    title: '开启GPS服务',
    text: '使用运动轨迹、地图相关功能，需开启手机「定位」服务',
    button: '开启服务',
    allow: () =>
      showSettingsSteps('GPS服务', [
        '打开手机的设置',
        '开启「定位」或「位置信息」',
        '回到这里，在空旷的地方再试一次',
      ]),
  },
  sport: {
    icon: Footprints,
    title: '开启运动与健身',
    text: '记录步数等运动相关数据，需要开启「运动与健身」权限喔~',
    button: '去设置',
    allow: allowSteps,
  },
};

/**
 * Asks for the step permission and explains what to do if it isn't given. A kept refusal can only
 * be changed in the settings; otherwise a restart is enough for the phone to ask again.
 */
async function allowSteps(): Promise<void> {
  // Any other answer than "granted" leads to the instructions.
  if ((await askForSteps()) === 'granted') return;
  const askAgain = ['完全关闭浏览器或Peltra，再重新打开', '开始运动，手机会再次询问', '选择“允许”'];
  const steps = (await isStepRefusalKept()) ? listSettingsSteps('运动传感器') : askAgain;
  await showSettingsSteps('运动与健身', steps);
}

/** Resolves with true when the user continues, also if the permission was refused. */
export function showPermissionGuide(kind: PermissionGuideKind): Promise<boolean | undefined> {
  // Resolves with undefined when the sheet is closed without an answer, which ends the checks
  // before a workout.
  return pushSheet<boolean>(<PermissionGuideSheet {...permissionGuides[kind]} />);
}

function PermissionGuideSheet({ icon: Icon, title, text, button, allow }: PermissionGuide) {
  const titleId = useId();
  const answer = useAnswer<boolean>();

  // The result of the action is ignored, so a refusal also answers true and the next guide can
  // follow. If the action throws, no answer is given and the sheet stays open.
  async function goOn() {
    // Runs first, while the tap still counts as a user action for the browser.
    await allow();
    answer(true);
  }
  return (
    <Sheet titleId={titleId}>
      <div className={styles.guide}>
        <div className={styles.picture}>
          <Icon size={52} strokeWidth={1.75} aria-hidden />
        </div>
        <h2 id={titleId}>{title}</h2>
        <p>{text}</p>
        <PillButton size="medium" onClick={goOn}>
          {button}
        </PillButton>
      </div>
    </Sheet>
  );
}
