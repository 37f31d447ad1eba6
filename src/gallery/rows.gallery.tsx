/*
 * Shows the form, price and choice rows in their various states. Fields, Tickets and Choices keep
 * state for the rows that edit something, while the plain rows answer a tap with a toast. The rows
 * are first collected by heading, then each is wrapped in a full-width box under the same heading
 * to form the exported table.
 */
import { type ReactNode, useState } from 'react';
import { AssetIcon } from '#/widgets/controls/AssetIcon';
import { Stepper } from '#/widgets/controls/Stepper';
import { Switch } from '#/widgets/controls/Switch';
import { Avatar } from '#/widgets/people/Avatar';
import { ChoiceRow } from '#/widgets/row/ChoiceRow';
import { FormFieldRow } from '#/widgets/row/FormFieldRow';
import { FormRow } from '#/widgets/row/FormRow';
import { FormSection } from '#/widgets/row/FormSection';
import { PriceRow } from '#/widgets/row/PriceRow';
import { showTextToast } from '#/widgets/toast/toasts';
import styles from './gallery.module.css';
import { pictures } from './samples';

const press = () => showTextToast('按下了');
/**
 * Fills the value, hint, title, note and choice slots in turn, so one string shows how each copes
 * with text that is too long.
 */
const longText = '一段很长很长的文字，长到一行怎么也放不下，只好在末尾省略';

/**
 * The error flag of the phone row is fixed, so it stays set whatever is typed, while both values
 * follow the input.
 */
function Fields() {
  const [name, setName] = useState('');
  const [phone, setPhone] = useState('138');
  return (
    <FormSection hasLines>
      <FormFieldRow title="姓名" value={name} onChange={setName} placeholder="请填写姓名" />
      <FormFieldRow title="手机号" value={phone} onChange={setPhone} inputMode="tel" hasError />
    </FormSection>
  );
}

/**
 * The stepper and the price row read the same count, so one step updates both in the same render.
 * The remaining number in the title is plain text: change it together with max, or the two will
 * disagree.
 */
function Tickets() {
  const [count, setCount] = useState(2);
  const [isOn, setOn] = useState(true);
  return (
    <FormSection className={styles.lowRows} hasLines>
      <FormRow
        title="购票数量 (剩余12张)"
        value={<Stepper value={count} min={1} max={12} onChange={setCount} name="购票数量" />}
      />
      <PriceRow title="支付金额" price={6850} count={count} />
      <FormRow title="候补" value={<Switch checked={isOn} onChange={setOn} name="候补" />} />
    </FormSection>
  );
}

/**
 * Each choice is a tuple of its content and an optional note, which is why a choice without a note
 * is still written in brackets.
 */
function Choices({ name, choices }: { name: string; choices: [ReactNode, string?][] }) {
  // The choice is remembered by position, starting with the first row. One number for the whole
  // group means that choosing a row also releases the one before. As the position is the React key
  // too, the choices must not be reordered or removed while shown.
  const [chosen, setChosen] = useState(0);
  // Position 3 is disabled by its index alone, so this shows only in lists of four or more: the
  // refund choices have such a row, the two payment choices have none.
  return (
    <div role="radiogroup" aria-label={name}>
      {choices.map(([choice, note], index) => (
        <ChoiceRow
          // biome-ignore lint/suspicious/noArrayIndexKey: they stay as they are
          key={index}
          note={note}
          isChosen={index === chosen}
          onChoose={() => setChosen(index)}
          disabled={index === 3}
        >
          {choice}
        </ChoiceRow>
      ))}
    </div>
  );
}

/**
 * The headings are object keys, so each must be unique. They also become the React keys of the
 * wrappers below. The locked and waiting rows get an onClick like their neighbours, which leaves
 * it to FormRow what a tap on them does.
 */
const rows = {
  'FormRow: leads on, on a FormSection': (
    <FormSection title="成员管理">
      <FormRow title="俱乐部成员" onClick={press} />
      <FormRow title="成员管理" hint="支持成员分组管理" onClick={press} />
      <FormRow title="俱乐部联系方式" hint="维护微信号/手机号" badge="new" onClick={press} />
      <FormRow
        title="我赚到的"
        value={<span className={styles.green}>点击开通</span>}
        onClick={press}
      />
      <FormRow title="头像" value={<Avatar url={pictures.face} size={48} />} onClick={press} />
    </FormSection>
  ),
  'FormRow, with a value, an error, waiting, locked': (
    <FormSection hasLines>
      <FormRow title="证件类型" value="身份证" hint="请选择" onClick={press} />
      <FormRow title="生日" hint="请选择" hasError onClick={press} />
      <FormRow title="绑定微信" hint="绑定中..." isWaiting onClick={press} />
      <FormRow title="活动价格" value="每人 ¥68.50" lockedReason="暂不允许编辑" onClick={press} />
    </FormSection>
  ),
  'FormRow, with long texts': (
    <FormSection hasLines>
      <FormRow title="关于我" value={longText} onClick={press} />
      <FormRow title="切换环境（当前环境: development）" hint={longText} hasError onClick={press} />
      <FormRow title={longText} onClick={press} />
    </FormSection>
  ),
  'FormSection, with its own measures': (
    <FormSection className={styles.editorRows} hasLines>
      <FormRow title="*活动人数" value="最多20人" onClick={press} />
      <FormRow title="*活动价格" hint="￥0.00/人" onClick={press} />
    </FormSection>
  ),
  FormFieldRow: <Fields />,
  'PriceRow, below a stepper': <Tickets />,
  'PriceRow, with a large sum': <PriceRow title="活动报名费用合计" price={1_288_050} count={128} />,
  ChoiceRow: (
    <Choices
      name="支付方式"
      choices={[
        [
          <>
            <AssetIcon src={pictures.face} size={24} />
            微信
          </>,
        ],
        ['支付宝'],
      ]}
    />
  ),
  'ChoiceRow, with notes, long, disabled': (
    <Choices
      name="退款方式"
      choices={[
        ['自愿退款', '按退款政策退还'],
        ['特殊原因协商退款', longText],
        [longText],
        ['全额退款', '已过截止时间'],
      ]}
    />
  ),
};

/** The rows reach the edges of their cards, as on pages. */
export const examples = Object.fromEntries(
  Object.entries(rows).map(([heading, example]) => [
    heading,
    <div key={heading} className={styles.wide}>
      {example}
    </div>,
  ]),
);
