import type { ComponentProps } from 'react';
import styles from './card.module.css';

type LinkButtonProps = ComponentProps<'button'> & {
  question?: string;
};

/** A link to another form, within a line of text. */
export function LinkButton({ question, ...button }: LinkButtonProps) {
  return (
    <span>
      {question} <button type="button" {...button} className={styles.link} />
    </span>
  );
}
