import { Logo } from '#ui/Logo.tsx';
import styles from './splash.module.css';

/** The logo as a lamp, with two rings of light. */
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

/** Shown until it is known whether the user is signed in. */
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
