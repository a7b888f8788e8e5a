import { useEffect, useState } from 'react';
import type { SentWords } from '../drafts/drafts.ts';
import { Quoted } from './Quoted.tsx';
import styles from './quoted.module.css';

/** Within this time most messages are there, and nothing need be said. */
const SLOW_MS = 1_500;

/** Words that are on their way for long: they are neither in the field nor in the conversation then. */
export function SlowSending({ words }: { readonly words: readonly SentWords[] }) {
  const [isSlow, setIsSlow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(setIsSlow, SLOW_MS, true);
    return () => clearTimeout(timer);
  }, []);
  return (
    isSlow && (
      <ul className={styles.list}>
        {words.map(({ text }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the same words may be said twice
          <Quoted key={index} text={text} note="Sending…" />
        ))}
      </ul>
    )
  );
}
