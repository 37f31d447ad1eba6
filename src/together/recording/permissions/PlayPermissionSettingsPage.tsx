/*
 * Lists the permissions a workout needs and shows which ones are given. One read collects the
 * location permission, the step permission and the guides for this phone; the cards are drawn from
 * that result. It is read again whenever the page appears and after a permission was asked for, so
 * the cards follow changes made elsewhere.
 */
import { useState } from 'react';
import { useEveryAppearance } from '#/navigation/pageHooks';
import { getDeviceInfo } from '#/platform/device/deviceInfo';
import { locationProvider } from '#/platform/location/locationProvider';
import { getStepPermission } from '#/platform/steps/stepCounter';
import { Page } from '#/widgets/controls/Page';
import { PillButton } from '#/widgets/controls/PillButton';
import { openPlayPermissionIntro } from '../routes';
import { permissionGuides } from './permissionGuideSheet';
import styles from './permissionPages.module.css';
import { findMakerGuides, type MakerGuides } from './phoneMaker';

/**
 * The three answers are read at the same time. If one of them fails, the whole read fails and the
 * page keeps what it had.
 */
async function readSettings() {
  const [hasLocation, steps, { model }] = await Promise.all([
    locationProvider.checkLocationPermission(),
    getStepPermission(),
    getDeviceInfo(),
  ]);
  // Both "unasked" and "refused" count as off, so the button stays available.
  return { hasLocation, hasSteps: steps === 'granted', guides: findMakerGuides(model) };
}

export default function PlayPermissionSettingsPage() {
  // Undefined until the first read ends. Until then only the title is shown, so no card claims a
  // wrong state.
  const [settings, setSettings] = useState<Awaited<ReturnType<typeof readSettings>>>();
  const refresh = async () => setSettings(await readSettings());
  useEveryAppearance(refresh);
  return (
    <Page title="运动权限设置">
      {settings && (
        <div className={styles.page}>
          <p className={styles.purpose}>
            为避免系统后台限制阻断Peltra运行或导致部分运动记录数据缺失，建议设置以下权限：
          </p>
          <SettingCard
            title="位置权限"
            text="用来记录你的运动轨迹和距离"
            isOn={settings.hasLocation}
            onSet={() => permissionGuides.location.allow().then(refresh)}
          />
          <SettingCard
            title="运动与健身"
            text="用来记录步数等运动相关数据"
            isOn={settings.hasSteps}
            onSet={() => permissionGuides.sport.allow().then(refresh)}
          />
          <MakerCards {...settings.guides} />
          <p className={styles.purpose}>
            锁屏或使用其他应用时，手机不提供位置。运动中请让Peltra留在屏幕上。
          </p>
        </div>
      )}
    </Page>
  );
}

/**
 * Shows just the guides known for this phone: a phone that matches two guides gets two cards, an
 * unknown one gets none.
 */
function MakerCards({ background, battery }: MakerGuides) {
  return (
    <>
      {background && (
        <SettingCard
          title="后台运行设置"
          text="开启后可在一定程度上保证Peltra在后台持续运行"
          onSet={() => openPlayPermissionIntro(background)}
        />
      )}
      {battery && (
        <SettingCard
          title="省电模式设置"
          text="在省电模式下允许Peltra在后台持续运行"
          onSet={() => openPlayPermissionIntro(battery)}
        />
      )}
    </>
  );
}

interface SettingCardProps {
  title: string;
  text: string;
  /**
   * Left out by the maker cards, which have no state to show. They keep their button, even after
   * the user followed the guide.
   */
  isOn?: boolean;
  onSet: () => unknown;
}

function SettingCard({ title, text, isOn, onSet }: SettingCardProps) {
  return (
    <section className={styles.card} aria-label={title}>
      <div>
        <h2>{title}</h2>
        <p>{text}</p>
      </div>
      {isOn ? (
        <span className={styles.on}>已开启</span>
      ) : (
        <PillButton size="small" onClick={onSet}>
          设置
        </PillButton>
      )}
    </section>
  );
}
