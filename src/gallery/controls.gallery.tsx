/*
 * Shows the basic controls in their variants. App bars are static and answer a press with a toast,
 * while checkboxes, switches, the stepper and the tab bars sit in small components that hold the
 * state, because these controls get their value from outside and report changes through a
 * callback.
 */
import { useState } from 'react';
import closeUrl from '#/widgets/assets/ic_close.svg';
import { Checkbox } from '#/widgets/controls/Checkbox';
import { IconButton } from '#/widgets/controls/IconButton';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import { Stepper } from '#/widgets/controls/Stepper';
import { Switch } from '#/widgets/controls/Switch';
import { TextTabBar } from '#/widgets/controls/TextTabBar';
import { showTextToast } from '#/widgets/toast/toasts';
import styles from './gallery.module.css';

/**
 * The toast is the only effect, so the back buttons of the sample bars do not leave the page.
 */
const press = () => showTextToast('按下了');

function Boxes() {
  const [isOn, setOn] = useState(true);
  return (
    <div className={styles.row}>
      <Checkbox checked={isOn} onChange={setOn} name="绿色" />
      <Checkbox checked={!isOn} onChange={(value) => setOn(!value)} name="绿色，相反" />
      <Checkbox checked={isOn} onChange={setOn} name="深色" tone="dark" size={16} />
      <Checkbox checked={!isOn} onChange={setOn} name="深色，相反" tone="dark" size={16} />
      <Checkbox checked onChange={setOn} name="不可选" disabled />
    </div>
  );
}

/**
 * The second switch shows the opposite of isOn, so it negates the reported value before storing
 * it: a reported true sets isOn to false, and both switches flip together. The disabled one has a
 * constant checked and does not follow the state.
 */
function Switches() {
  const [isOn, setOn] = useState(true);
  return (
    <div className={styles.row}>
      <Switch checked={isOn} onChange={setOn} name="开关" />
      <Switch checked={!isOn} onChange={(value) => setOn(!value)} name="开关，相反" />
      <Switch checked onChange={setOn} name="不可用" disabled />
    </div>
  );
}

function Count() {
  // Starting at 1 within 0 to 3 leaves room in both directions, so either limit can be reached.
  const [count, setCount] = useState(1);
  return <Stepper value={count} min={0} max={3} onChange={setCount} name="票数" />;
}

/**
 * Everything except names is passed on, so size and isStretched reach the bar only when the caller
 * sets them. Each use keeps its own index, and the bars therefore move independently.
 */
function Tabs({ names, ...rest }: { names: string[]; size?: 'large'; isStretched?: boolean }) {
  const [index, setIndex] = useState(0);
  const items = names.map((name) => ({ name }));
  return <TextTabBar items={items} selectedIndex={index} onSelect={setIndex} {...rest} />;
}

/**
 * The last app bar is recoloured through custom properties in its own style, so the other bars
 * keep their colours.
 */
export const examples = {
  PageAppBar: (
    <>
      <PageAppBar title="活动详情" onBack={press} />
      <PageAppBar
        title="一个很长很长的标题，长到一行怎么也放不下"
        onBack={press}
        isCloseButton
        hasLine
        actions={<IconButton src={closeUrl} name="更多" onClick={press} />}
      />
      <PageAppBar title="左对齐的标题" isTitleCentered={false} onBack={press} />
      <PageAppBar
        title="深色页面"
        onBack={press}
        style={{
          '--app-bar-background': 'var(--color-ink)',
          '--app-bar-title': 'white',
          '--app-bar-icon': 'white',
        }}
      />
    </>
  ),
  'Checkbox, green and dark': <Boxes />,
  Switch: <Switches />,
  Stepper: <Count />,
  'TextTabBar, large: heads a page': <Tabs names={['Peltra玩', '超级周末']} size="large" />,
  'TextTabBar, stretched': <Tabs names={['关注', '粉丝', '好友']} isStretched />,
  'TextTabBar, scrolling': (
    <Tabs names={['全部', '徒步', '骑行', '露营', '桨板', '飞盘', '攀岩', '滑雪', '潜水']} />
  ),
};
