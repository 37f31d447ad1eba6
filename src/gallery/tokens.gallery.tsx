/*
 * Draws a sample of each listed font and colour. The names are inserted into CSS variable names,
 * so the page shows what the loaded styles define rather than values of its own.
 */
import styles from './gallery.module.css';

/**
 * Without as const each entry would be a string[] instead of a pair. 'hero' becomes
 * var(--font-hero).
 */
const fonts = [
  ['hero', '输入手机号'],
  ['headline', '这个周末去哪儿'],
  ['large', '超级周末'],
  ['title', '香山日出徒步'],
  ['heading', '活动详情'],
  ['button', '短信验证码登录'],
  ['body', '早上六点在东门集合，记得带头灯。'],
  ['label', '已报名 12 人'],
  ['strong', '拎包入住'],
  ['text', '早上六点在东门集合，记得带头灯。'],
  ['note', '早上六点在东门集合，记得带头灯。'],
  ['caption', '3 分钟前'],
  ['tiny', '消息'],
] as const;

/**
 * 'ink-soft' becomes var(--color-ink-soft). A name without such a variable raises no error; its
 * swatch just stays transparent.
 */
const colors = [
  'ink',
  'ink-soft',
  'grey',
  'grey-light',
  'disabled',
  'text-muted',
  'text-green',
  'page',
  'ground',
  'chip',
  'band',
  'field',
  'line',
  'accent',
  'accent-soft',
  'marker',
  'action',
  'link',
  'badge',
  'red',
  'danger',
  'warning',
  'blue',
  'blue-soft',
];

export const examples = {
  'Type: font: var(--font-...)': (
    <dl className={styles.fonts}>
      {fonts.map(([name, text]) => (
        <div key={name}>
          <dt>{name}</dt>
          <dd style={{ font: `var(--font-${name})` }}>{text}</dd>
        </div>
      ))}
    </dl>
  ),
  'Colours: var(--color-...)': (
    <ul className={styles.colors}>
      {colors.map((name) => (
        <li key={name}>
          <span style={{ background: `var(--color-${name})` }} />
          {name}
        </li>
      ))}
    </ul>
  ),
};
