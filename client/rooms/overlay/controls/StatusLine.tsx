import { CircleAlert } from 'lucide-react';
import { Glass } from '#ui/glass/Glass.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { useRoomView } from '../roomView.ts';
import { isErrorText } from '../running/statusLine.ts';
import styles from './status.module.css';

/** Shows the latest message about the connection, the last action or the 3D scene, if there is one. */
export function StatusLine() {
  const status = useRoomView(view => view.status || view.sceneStatus);
  const is3d = useRoomView(view => view.scene !== null);
  const isError = isErrorText(status);
  const isUnderWay = status.endsWith('...');
  return (
    <div
      className={joinClasses(styles.line, isError && 'lounge-status--error', !is3d && styles.alone)}
      role="status"
    >
      {status && (
        <Glass className={isError ? 'error' : undefined}>
          {isUnderWay ? <i className={styles.spinner} /> : <CircleAlert className="icon-small" />}
          {status}
        </Glass>
      )}
    </div>
  );
}

/** Explains what the mouse and keyboard currently do. */
export function HintLine() {
  // Hidden while the TV fills the view.
  const hint = useRoomView(view => (view.scene && !view.isTvFocused ? view.hint : ''));
  return (
    <p className={styles.hint} role="status">
      {hint && <span>{hint}</span>}
    </p>
  );
}
