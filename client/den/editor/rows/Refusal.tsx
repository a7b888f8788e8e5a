import { TriangleAlert } from 'lucide-react';
import styles from './refusal.module.css';

/** Why the last edit could not be. */
export const Refusal = ({ text }: { text: string }) => (
  <p className={styles.refusal} role="status">
    <TriangleAlert className="icon-small" />
    {text}
  </p>
);
