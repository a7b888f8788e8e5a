import { type KeyboardEvent, type ReactNode, type SyntheticEvent, useState } from 'react';
import styles from './markup.module.css';

/** Hides a part of a text until it is clicked. */
export function Spoiler({ children }: { readonly children: ReactNode }) {
  const [isHidden, setHidden] = useState(true);
  if (!isHidden) return <span className={styles.spoiler}>{children}</span>;

  const reveal = (event: SyntheticEvent) => {
    event.preventDefault();
    // The message around it has clicks of its own.
    event.stopPropagation();
    setHidden(false);
  };
  const revealByKey = (event: KeyboardEvent) => {
    if (event.key === 'Enter' || event.key === ' ') reveal(event);
  };
  return (
    // biome-ignore lint/a11y/useSemanticElements: the text of a button would not break into lines with the rest
    <span
      className={styles.spoiler}
      role="button"
      tabIndex={0}
      title="Spoiler — click to reveal"
      aria-label="Spoiler — click to reveal"
      onClick={reveal}
      onKeyDown={revealByKey}
    >
      <span>{children}</span>
    </span>
  );
}
