import { useEffect, useState } from 'react';
import styles from './composer.module.css';

/** Within this time most messages are there, and nothing need be said. */
const SLOW_MS = 1_500;

/** Stands while words are on their way for long: they are neither in the field nor in the conversation then. */
export function SlowSending() {
  const [isSlow, setIsSlow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(setIsSlow, SLOW_MS, true);
    return () => clearTimeout(timer);
  }, []);
  return (
    isSlow && (
      <p className={styles.sending} role="status">
        Sending…
      </p>
    )
  );
}
