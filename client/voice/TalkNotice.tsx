import { Glass } from '#ui/glass/Glass.tsx';
import { Overlay } from '#ui/layers/Overlay.tsx';
import styles from './talkNotice.module.css';

/** Shows a short text about the talk, wherever the user is in the app and even in full screen. */
export default function TalkNotice({ text }: { text: string }) {
  return (
    <Overlay>
      <Glass role="status" className={styles.notice}>
        {text}
      </Glass>
    </Overlay>
  );
}
