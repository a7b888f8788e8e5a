import type { ComponentProps } from 'react';
import styles from './card.module.css';

type LinkButtonProps = ComponentProps<'button'> & {
  /** Said before the link. */
  question?: string;
};

/** A way out of a form, in the running text. */
export function LinkButton({ question, ...button }: LinkButtonProps) {
  return (
    <span>
      {question} <button type="button" {...button} className={styles.link} />
    </span>
  );
}
