/*
 * Renders a title with a line of explanation below it, as the head of an editor card.
 */
import type { ReactNode } from 'react';
import styles from './profileEditor.module.css';

type EditorHeadProps = {
  title: string;
  children: ReactNode;
};

export const EditorHead = ({ title, children }: EditorHeadProps) => (
  <div className={styles.head}>
    <h3 className="heading">{title}</h3>
    <p>{children}</p>
  </div>
);
