/*
 * Offers a button for every kind of bottom sheet and shows what the sheet answers. A tap runs the
 * ask function of the button, which opens a sheet and returns a promise; Ask waits for it and puts
 * the result in a toast. Content inside a sheet answers through useAnswer, and custom buttons in a
 * title bar answer through close.
 */
import { useState } from 'react';
import { navigation } from '#/navigation/navigator';
import { AppButton } from '#/widgets/controls/AppButton';
import { PillButton } from '#/widgets/controls/PillButton';
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { formatRelativeTime } from '#/widgets/format/dateTime';
import { TextArea } from '#/widgets/input/TextArea';
import { showActionSheet } from '#/widgets/sheet/actionSheet';
import {
  showAppBottomSheet,
  showFixedHeightBottomSheet,
  showTitledBottomSheet,
} from '#/widgets/sheet/bottomSheet';
import { showDateRangePickerSheet } from '#/widgets/sheet/dateRangePickerSheet';
import { showDateTimePickerSheet } from '#/widgets/sheet/dateTimePickerSheet';
import { showNumericKeypadSheet } from '#/widgets/sheet/numericKeypadSheet';
import { showTextInputSheet } from '#/widgets/sheet/textInputSheet';
import { showTextToast } from '#/widgets/toast/toasts';
import styles from './gallery.module.css';

/**
 * The current time is read at each call, so the wording is relative to the moment of the answer,
 * not to the loading of the page.
 */
const describe = (time: Date) => formatRelativeTime(time, new Date());

/**
 * Takes a function rather than a promise, so that the sheet opens on the tap and not on render,
 * and every tap opens a new one. The result is unknown because the sheets answer with different
 * types.
 */
function Ask({ name, ask }: { name: string; ask: () => Promise<unknown> }) {
  return (
    <PillButton
      size="small"
      tone="plain"
      onClick={async () => {
        const answer = await ask();
        // Dates get a readable form here; other values are left for String below, which turns 12.5
        // into "12.5".
        const text = answer instanceof Date ? describe(answer) : answer;
        // Only undefined counts as no answer. A test for falsy values would also swallow 0 and an
        // emptied text, which are real answers.
        showTextToast(text === undefined ? '没有回答' : String(text));
      }}
    >
      {name}
    </PillButton>
  );
}

/**
 * Called without an argument, as the cancel button does, it passes on undefined, which Ask reports
 * as no answer.
 */
const close = (result?: unknown) => navigation.popPagesWithResult(result);

/**
 * The count sets how long the list gets, to try sheets with little and with much content. The
 * numbering from 1 makes each name unique, as its use as React key requires.
 */
function Names({ count }: { count: number }) {
  // Gives the function with which content answers for the sheet it is shown in, so Names needs no
  // callback from whoever opens it.
  const answer = useAnswer<string>();
  return (
    <ul className={styles.index}>
      {Array.from({ length: count }, (_, index) => `第${index + 1}个俱乐部`).map((name) => (
        <li key={name}>
          <button type="button" onClick={() => answer(name)}>
            {name}
          </button>
        </li>
      ))}
    </ul>
  );
}

/**
 * The typed text stays in this state; what is handed to the sheet as an answer is the name tapped
 * in the list above the field.
 */
function Reason() {
  const [reason, setReason] = useState('');
  return (
    <div>
      <Names count={5} />
      <div className={styles.search}>
        <TextArea value={reason} onChange={setReason} placeholder="填写移出理由" maxLength={40} />
      </div>
    </div>
  );
}

/**
 * Some values are edge cases. The family emoji is one visible character made of five code points,
 * or 8 UTF-16 units, so its text has 4 visible characters but 11 units, against a limit of 6.
 * Another text begins with 9 characters where 4 are allowed. Months count from 0 in Date, so
 * (1996, 1, 29) is 29 February, a leap day. The one-week limits are computed inside ask, so they
 * start at the tap.
 */
export const examples = {
  showActionSheet: (
    <div className={styles.row}>
      <Ask name="两项" ask={() => showActionSheet(['从相册选择', '拍照'])} />
      <Ask
        name="很多项"
        ask={() => showActionSheet(Array.from({ length: 20 }, (_, index) => `${index + 1}号线`))}
      />
    </div>
  ),
  showTextInputSheet: (
    <div className={styles.row}>
      <Ask name="空的" ask={() => showTextInputSheet('添加分组', { hint: '填写分组名称' })} />
      <Ask
        name="有内容，最多6个字"
        ask={() =>
          showTextInputSheet('一个特别长的标题也不会把按钮挤出去的', {
            initialValue: '小火龙👨‍👩‍👧',
            maxLength: 6,
            saveText: '确定',
          })
        }
      />
      <Ask
        name="比上限长"
        ask={() =>
          showTextInputSheet('编辑俱乐部描述', { initialValue: '山高水长，后会有期', maxLength: 4 })
        }
      />
      <Ask
        name="可以清空"
        ask={() =>
          showTextInputSheet('修改关于我', {
            initialValue: '见鹿',
            canBeEmpty: true,
            isLong: true,
            maxLength: 200,
          })
        }
      />
    </div>
  ),
  showDateTimePickerSheet: (
    <div className={styles.row}>
      <Ask
        name="日期"
        ask={() =>
          showDateTimePickerSheet('date', '修改生日', { initialValue: new Date(1996, 1, 29) })
        }
      />
      <Ask name="日期和时间" ask={() => showDateTimePickerSheet('dateAndTime', '出发时间')} />
      <Ask name="月份" ask={() => showDateTimePickerSheet('monthYear', '选择时间')} />
      <Ask
        name="从现在起的一周"
        ask={() =>
          showDateTimePickerSheet('dateAndTime', '设置报名截止时间', {
            min: new Date(),
            max: new Date(Date.now() + 7 * 24 * 60 * 60 * 1000),
          })
        }
      />
    </div>
  ),
  showNumericKeypadSheet: (
    <div className={styles.row}>
      <Ask name="人数" ask={() => showNumericKeypadSheet('设置活动人数', { hint: '每组多少人' })} />
      <Ask
        name="价格"
        ask={() =>
          showNumericKeypadSheet('每人多少钱', {
            hint: '0.00',
            hasDecimals: true,
            initialValue: 12.5,
          })
        }
      />
    </div>
  ),
  showDateRangePickerSheet: (
    <div className={styles.row}>
      <Ask
        name="活动时间"
        ask={async () => {
          const range = await showDateRangePickerSheet();
          // An undefined range passes through && unchanged, so Ask still reports that there was no
          // answer. Otherwise both ends are described here, since Ask formats a single Date but
          // not an object holding two.
          return range && `${describe(range.start)} 到 ${describe(range.end)}`;
        }}
      />
    </div>
  ),
  showAppBottomSheet: (
    <div className={styles.row}>
      <Ask
        name="标题"
        ask={() => showAppBottomSheet(<Names count={3} />, { title: '选择俱乐部' })}
      />
      <Ask
        name="很多内容"
        ask={() => showAppBottomSheet(<Names count={30} />, { title: '俱乐部' })}
      />
      <Ask
        name="没有标题栏"
        ask={() => showAppBottomSheet(<Names count={2} />, { hasHeader: false })}
      />
      <Ask
        name="四个圆角"
        ask={() => showAppBottomSheet(<Names count={2} />, { hasRoundedTop: false })}
      />
    </div>
  ),
  'showAppBottomSheet, with a field below': (
    <div className={styles.row}>
      <Ask name="写理由" ask={() => showAppBottomSheet(<Reason />, { title: '移出活动' })} />
    </div>
  ),
  'showFixedHeightBottomSheet: the content brings its own title': (
    <div className={styles.row}>
      <Ask
        name="固定高度"
        ask={() => showFixedHeightBottomSheet(364, <Names count={3} />, { hasHeader: false })}
      />
    </div>
  ),
  'showTitledBottomSheet, with its own buttons': (
    <div className={styles.row}>
      <Ask
        name="退款政策"
        ask={() =>
          showTitledBottomSheet('退款政策', 520, <Names count={4} />, {
            background: 'var(--color-chip)',
            leading: <AppButton onClick={() => close()}>取消</AppButton>,
            trailing: (
              <AppButton kind="primary" onClick={() => close('好的')}>
                确定
              </AppButton>
            ),
          })
        }
      />
    </div>
  ),
};
