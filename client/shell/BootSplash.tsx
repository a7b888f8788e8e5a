import { LitLogo } from './LitLogo.tsx';
import styles from './splash.module.css';

/** Stands in while it is not known yet who is there. */
export function BootSplash() {
  return (
    <main className={styles.splash} aria-busy="true">
      <LitLogo />
      <p className="sr" role="status">
        Loading
      </p>
    </main>
  );
}
