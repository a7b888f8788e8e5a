import { Glass } from '#ui/glass/Glass.tsx';
import styles from './talkNotice.module.css';

/** A few words about the talk, wherever the user is. */
export const TalkNotice = ({ text }: { text: string }) => (
  <Glass role="status" className={styles.notice}>
    {text}
  </Glass>
);
