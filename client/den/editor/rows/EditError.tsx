/*
 * Shows an error text beside a warning icon, as a status for screen readers.
 */
import { TriangleAlert } from 'lucide-react';
import styles from './editError.module.css';

export const EditError = ({ text }: { text: string }) => (
  <p className={styles.refusal} role="status">
    <TriangleAlert className="icon-small" />
    {text}
  </p>
);
