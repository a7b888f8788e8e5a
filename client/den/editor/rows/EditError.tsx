import { TriangleAlert } from 'lucide-react';
import styles from './editError.module.css';

/** Explains why the last edit wasn't possible. */
export const EditError = ({ text }: { text: string }) => (
  <p className={styles.refusal} role="status">
    <TriangleAlert className="icon-small" />
    {text}
  </p>
);
