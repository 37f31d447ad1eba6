/*
 * Shows a bottom sheet with one row for each entry of `kinds` and hands the tapped kind to
 * `answer`.
 */
import { useAnswer } from '#/widgets/dialog/useAnswer';
import { showAppBottomSheet } from '#/widgets/sheet/bottomSheet';
import styles from './editing.module.css';
import type { QuestionKind } from './questions';

/**
 * The rows appear in this order. The type doesn't demand that each kind is listed, so a new one
 * has to be added by hand.
 */
const kinds: readonly [QuestionKind, name: string, note?: string][] = [
  ['singleChoice', '单选题'],
  ['text', '文本题', '回答时仅支持上传文字'],
  ['imageQuestion', '图片题', '回答时仅支持上传图片'],
];

export const showQuestionKindSheet = () =>
  showAppBottomSheet<QuestionKind>(<QuestionKinds />, { hasHeader: false, height: 256 });

function QuestionKinds() {
  const answer = useAnswer<QuestionKind>();
  return kinds.map(([kind, name, note]) => (
    <button key={kind} type="button" className={styles.kindRow} onClick={() => answer(kind)}>
      {name}
      {note && <small>{note}</small>}
    </button>
  ));
}
