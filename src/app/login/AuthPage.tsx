import type { ReactNode } from 'react';
import { PageAppBar } from '#/widgets/controls/PageAppBar';
import hiUrl from '../assets/hi.svg';
import styles from './login.module.css';

/** The frame of the pages that ask for a number or a code. */
export function AuthPage({ title, children }: { title: string; children: ReactNode }) {
  return (
    <div className={styles.authPage}>
      <PageAppBar />
      <main className={styles.authContent}>
        <img src={hiUrl} width={64} height={60} alt="" />
        <h1 className={styles.authTitle}>{title}</h1>
        {children}
      </main>
    </div>
  );
}
