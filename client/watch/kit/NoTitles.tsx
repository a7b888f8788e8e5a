import type { ReactNode } from 'react';
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import styles from './kit.module.css';

type NoTitlesProps = {
  emoji: string;
  title: string;
  text?: string;
  /** Buttons, such as one that adds a first title. */
  children?: ReactNode;
};

/** Empty state for a list of titles or collections. */
export const NoTitles = ({ emoji, title, text, children }: NoTitlesProps) => (
  <EmptyHint
    emoji={emoji}
    text={
      <>
        <b className={`heading ${styles.nothing}`}>{title}</b>
        {text}
      </>
    }
  >
    {children}
  </EmptyHint>
);
