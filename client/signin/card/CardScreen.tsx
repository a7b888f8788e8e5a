import type { ReactNode } from 'react';
import { Logo } from '#ui/Logo.tsx';
import styles from './card.module.css';

type CardScreenProps = {
  children: ReactNode;
  /** Shown next to the card, on the same evening sky. */
  beside?: ReactNode;
};

/** A single card on an evening sky, for the screens before the workspace. */
export function CardScreen({ children, beside }: CardScreenProps) {
  return (
    <main className={styles.screen}>
      <div className={styles.dusk} aria-hidden="true">
        <i className={styles.sun} />
        <svg viewBox="0 0 1440 300" preserveAspectRatio="none" aria-hidden="true">
          <path d="M0 150C220 60 420 190 700 130S1180 40 1440 140V300H0Z" />
          <path d="M0 206C260 130 480 238 760 196S1200 130 1440 190V300H0Z" />
        </svg>
      </div>
      {beside}
      <div className={`scroll ${styles.stage}`}>
        <section className={`float ${styles.card}`}>{children}</section>
      </div>
    </main>
  );
}

type CardHeadProps = {
  title: ReactNode;
  /** The title's accessible name, if it differs. */
  name?: string;
  children: ReactNode;
};

export function CardHead({ title, name, children }: CardHeadProps) {
  return (
    <header className={styles.head}>
      <Logo size={56} />
      <h1 className="heading" aria-label={name}>
        {title}
      </h1>
      <p>{children}</p>
    </header>
  );
}
