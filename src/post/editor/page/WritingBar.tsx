/*
 * Renders two buttons: one opens a bottom sheet with writing advice, the other blurs the focused
 * element, which puts the on-screen keyboard away.
 */
import { BookOpen, ChevronDown } from 'lucide-react';
import type { PointerEvent } from 'react';
import { showAppBottomSheet } from '#/widgets/sheet/bottomSheet';
import styles from './editor.module.css';

/**
 * Cancels the default action of the press, so that the focus, and the keyboard with it, stays with
 * the text. The click still fires afterwards.
 */
const keepFocus = (event: PointerEvent) => event.preventDefault();

/** The bar above the keyboard. */
export function WritingBar() {
  return (
    <div className={styles.writing}>
      <button type="button" onPointerDown={keepFocus} onClick={showGuide}>
        <BookOpen size={16} aria-hidden />
        不知道发什么？看看指南
      </button>
      <button
        type="button"
        onPointerDown={keepFocus}
        onClick={() => (document.activeElement as HTMLElement | null)?.blur()}
      >
        收起键盘
        <ChevronDown size={16} aria-hidden />
      </button>
    </div>
  );
}

/**
 * Pairs of title and text, in the order shown. The titles double as React keys, so they must be
 * unique.
 */
const advice = [
  ['标题说清楚', '去哪里、做什么，一眼看懂。比如“周六徒步九溪十八涧”。'],
  ['照片要真实', '放上次活动的合影和沿途风景，第一张就是封面。'],
  ['行程写具体', '几点集合、走多远、爬升多少、几点结束。'],
  ['适合谁来', '新手能不能参加，能不能带孩子和狗。'],
  ['带什么、含什么', '装备、水和午餐，费用里包含哪些。'],
] as const;

function showGuide() {
  return showAppBottomSheet(
    <ol className={styles.guide}>
      {advice.map(([title, text]) => (
        <li key={title}>
          <h3>{title}</h3>
          <p>{text}</p>
        </li>
      ))}
    </ol>,
    { title: '活动发布指南', height: 1000 },
  );
}
