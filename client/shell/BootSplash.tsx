import { Logo } from '#ui/Logo.tsx';
import styles from './splash.module.css';

/** The sign as a lamp, with two rings of its light. */
export function LitLogo() {
  return (
    <div className={styles.lamp}>
      <i className={styles.glow} />
      <i className={styles.ring} />
      <i className={styles.ring} />
      <Logo size={72} />
    </div>
  );
}

/** Stands in while it is not known yet who is there. */
export function BootSplash() {
  return (
    <main className={styles.splash} aria-busy="true">
      <LitLogo />
      <p className="visually-hidden" role="status">
        Loading
      </p>
    </main>
  );
}
