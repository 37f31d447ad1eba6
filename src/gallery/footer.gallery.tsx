/*
 * Puts a text area low on a page that has a button in its footer, so that the keyboard has
 * something to push. The text lives in this component's state.
 */
import { useState } from 'react';
import { Page } from '#/widgets/controls/Page';
import { PillButton } from '#/widgets/controls/PillButton';
import { TextArea } from '#/widgets/input/TextArea';
import styles from './gallery.module.css';

export const widgets = ['Page'];

/** The footer moves above the keyboard, and the focused field stays visible. */
export default function FooterPage() {
  const [text, setText] = useState('');
  return (
    <Page title="footer" footer={<PillButton>保存</PillButton>}>
      <div className={styles.lowField}>
        <TextArea value={text} onChange={setText} placeholder="介绍一下自己" aria-label="介绍" />
      </div>
    </Page>
  );
}
