/*
 * Gives its pages a shared frame: an app bar, a decorative picture, the title and then the form or
 * text passed as children. It keeps no state of its own.
 */
import { type ReactNode, useRef } from 'react';
import { PageTitle } from '#/navigation/PageTitle';
import { useKeyboardRoom } from '#/platform/keyboard/keyboardInset';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import hiUrl from '../assets/hi.svg';
import styles from './login.module.css';

/** The layout of the pages that ask for a phone number or a code. */
export function AuthPage({ title, children }: { title: string; children: ReactNode }) {
  const page = useRef<HTMLDivElement>(null);
  // The hook works on the outermost element, so the ref must stay there if the layout changes.
  useKeyboardRoom(page);
  return (
    <div ref={page} className={styles.authPage}>
      <PageAppBar />
      <main className={styles.authContent}>
        <img src={hiUrl} width={64} height={60} alt="" />
        <PageTitle className={styles.authTitle}>{title}</PageTitle>
        {children}
      </main>
    </div>
  );
}
