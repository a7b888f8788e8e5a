import type { ReactNode } from 'react';
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import styles from './kit.module.css';

type NothingProps = {
  emoji: string;
  title: string;
  text?: string;
  /** What one could do about it. */
  children?: ReactNode;
};

/** Stands where titles or collections would. */
export const Nothing = ({ emoji, title, text, children }: NothingProps) => (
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
