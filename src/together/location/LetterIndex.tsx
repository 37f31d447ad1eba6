/*
 * Connects a column of letters with a scrolling list in both directions. A tap or slide scrolls to
 * the section of the letter, and scrolling marks the letter whose section is at the top.
 * `jumpedAt` keeps the two apart: shortly after a jump, scroll events don't change the mark.
 */
import { type PointerEvent, type RefObject, useEffect, useRef, useState } from 'react';
import { scrollSmoothly } from '#/widgets/list/scrollSmoothly';
import styles from './letterIndex.module.css';

interface LetterIndexProps {
  letters: string[];
  /** Contains an element with `data-letter` for each letter. */
  scroller: RefObject<HTMLElement | null>;
}

/**
 * Must stay below `jumpMarkMs`, or the sections passed on the way would take over the mark before
 * the scrolling ends.
 */
const jumpMs = 200;
/** The tapped letter stays marked for this time, also if the list is too short to scroll to it. */
const jumpMarkMs = 300;

/** The letters beside a long list. Tap one, or slide over them, to scroll there. */
export function LetterIndex({ letters, scroller }: LetterIndexProps) {
  const [current, setCurrent] = useState('');
  // A ref, so the listener reads the latest jump without being registered again. With negative
  // infinity the first scroll event counts as outside a jump.
  const jumpedAt = useRef(Number.NEGATIVE_INFINITY);

  useEffect(() => {
    const list = scroller.current;
    function markLetter(): void {
      const isJumping = performance.now() - jumpedAt.current < jumpMarkMs;
      if (list && !isJumping) setCurrent(findLetterAtTop(list));
    }
    list?.addEventListener('scroll', markLetter, { passive: true });
    return () => list?.removeEventListener('scroll', markLetter);
  }, [scroller]);

  function jumpTo(letter: string): void {
    const list = scroller.current;
    const section = list && listSections(list).find(({ dataset }) => dataset.letter === letter);
    if (!section) return;
    jumpedAt.current = performance.now();
    setCurrent(letter);
    void scrollSmoothly(list, section.offsetTop, jumpMs);
  }

  // Maps the height of the column to an index. With 20 letters on 400 px, a finger at 130 px gives
  // 6.5, so index 6. At 400 px the result is 20, which is clamped to 19.
  function followFinger({ currentTarget, clientY }: PointerEvent<HTMLElement>): void {
    const { top, height } = currentTarget.getBoundingClientRect();
    const position = Math.floor(((clientY - top) / height) * letters.length);
    const letter = letters[Math.max(0, Math.min(position, letters.length - 1))];
    // Moving within the same letter must not restart the scrolling.
    if (letter && letter !== current) jumpTo(letter);
  }

  return (
    <nav
      className={styles.index}
      aria-label="字母索引"
      onPointerDown={followFinger}
      onPointerMove={(event) => event.buttons > 0 && followFinger(event)}
    >
      {letters.map((letter) => (
        <button
          key={letter}
          type="button"
          className={styles.letter}
          aria-current={letter === current}
          data-letter={letter}
          onClick={() => jumpTo(letter)}
        >
          <span>{letter}</span>
        </button>
      ))}
    </nav>
  );
}

function listSections(list: HTMLElement): HTMLElement[] {
  return [...list.querySelectorAll<HTMLElement>('[data-letter]')];
}

function findLetterAtTop(list: HTMLElement): string {
  // Scroll offsets can be fractional: at 119.6, a section at 120 already counts as reached.
  const top = Math.ceil(list.scrollTop);
  return listSections(list).findLast(({ offsetTop }) => offsetTop <= top)?.dataset.letter ?? '';
}
