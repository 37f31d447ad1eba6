/*
 * Shows switches for stored UI flags. Each row reads its flag when it mounts, writes it on a
 * change and then shows what it reads back.
 */
import { useEffect, useState } from 'react';
import { readUiFlag, type UiFlag, writeUiFlag } from '#/services/storedUiFlags';
import { Page } from '#/widgets/controls/Page';
import { Switch } from '#/widgets/controls/Switch';
import { FormRow } from '#/widgets/row/FormRow';
import { FormSection } from '#/widgets/row/FormSection';
import styles from './togetherDebugPage.module.css';

export default function TogetherDebugPage() {
  return (
    <Page title="一起运动Debug配置">
      <FormSection className={styles.flags}>
        <FlagRow flag="showOfflineMapEntrance" name="显示离线地图管理入口" />
        <FlagRow flag="showNewVersionRouteList" name="显示新版路线" />
      </FormSection>
    </Page>
  );
}

function FlagRow({ flag, name }: { flag: UiFlag; name: string }) {
  // Off until the stored value has been read.
  const [isOn, setOn] = useState(false);
  useEffect(() => void readUiFlag(flag).then(setOn), [flag]);

  async function change(next: boolean) {
    // The read must wait for the write. The switch then shows what is stored, not what was asked
    // for.
    await writeUiFlag(flag, next);
    setOn(await readUiFlag(flag));
  }
  return <FormRow title={name} value={<Switch name={name} checked={isOn} onChange={change} />} />;
}
