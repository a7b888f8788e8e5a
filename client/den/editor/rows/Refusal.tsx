import { TriangleAlert } from 'lucide-react';
import styles from './refusal.module.css';

/** Explains why the last edit wasn't possible. */
export const Refusal = ({ text }: { text: string }) => (
  <p className={styles.refusal} role="status">
    <TriangleAlert className="icon-small" />
    {text}
  </p>
);
