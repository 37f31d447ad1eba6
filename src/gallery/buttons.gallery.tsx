/*
 * Provides samples of the app's buttons, which `GalleryPage` shows one below the other under their
 * headings. Most of them call `press`, which shows a toast at once. Two call `pressSlowly`
 * instead, to show a button whose handler takes time.
 */
import closeUrl from '#/widgets/assets/ic_close.svg';
import { AppButton } from '#/widgets/controls/AppButton';
import { AssetIcon } from '#/widgets/controls/AssetIcon';
import { IconButton } from '#/widgets/controls/IconButton';
import { IconLabelButton } from '#/widgets/controls/IconLabelButton';
import { NextButton } from '#/widgets/controls/NextButton';
import { PillButton } from '#/widgets/controls/PillButton';
import { showTextToast } from '#/widgets/toast/toasts';
import styles from './gallery.module.css';

const press = () => showTextToast('按下了');
/**
 * The promise resolves after 2,000 ms and the toast, so a button that waits for its handler has
 * something to wait for.
 */
const pressSlowly = () => new Promise((resolve) => setTimeout(resolve, 2000)).then(press);

/**
 * The order here is the order on the page. The text before the first comma or colon must be the
 * widget's name, since the index lists and searches it. The disabled `AppButton` has a handler on
 * purpose of comparison with its neighbour: a toast would show that a tap got through.
 * `NextButton` gets no handler of its own, so the form around it supplies `press` as its action.
 */
export const examples = {
  'PillButton, large: the one thing to do on a page': (
    <PillButton onClick={press}>短信验证码登录</PillButton>
  ),
  'PillButton, medium and dark': (
    <PillButton size="medium" tone="dark" onClick={press}>
      确认支付
    </PillButton>
  ),
  'PillButton, plain': (
    <PillButton size="medium" tone="plain" onClick={press}>
      以后再说
    </PillButton>
  ),
  'PillButton, disabled': <PillButton disabled>提交</PillButton>,
  'PillButton, busy for two seconds after a tap': (
    <PillButton onClick={pressSlowly}>保存</PillButton>
  ),
  'PillButton, small': (
    <div className={styles.row}>
      <PillButton size="small" onClick={press}>
        刷新
      </PillButton>
      <PillButton size="small" tone="dark" onClick={press}>
        加入
      </PillButton>
      <PillButton size="small" tone="plain" onClick={press}>
        已关注
      </PillButton>
    </div>
  ),
  'AppButton: the two ends of a sheet header': (
    <div className={styles.row}>
      <AppButton onClick={press}>取消</AppButton>
      <AppButton kind="primary" onClick={press}>
        确定
      </AppButton>
      <AppButton kind="primary" disabled onClick={press}>
        确定
      </AppButton>
    </div>
  ),
  NextButton: (
    <form className={styles.row} action={press}>
      <NextButton />
      <NextButton disabled />
    </form>
  ),
  IconLabelButton: (
    <div className={styles.row}>
      <IconLabelButton icon={<AssetIcon src={closeUrl} />} label="关闭" onClick={press} />
      <IconLabelButton
        icon={<AssetIcon src={closeUrl} size={16} color="var(--color-action)" />}
        label="清除"
        placement="right"
        onClick={pressSlowly}
      />
    </div>
  ),
  IconButton: (
    <div className={styles.row}>
      <IconButton src={closeUrl} name="关闭" onClick={press} />
    </div>
  ),
};
