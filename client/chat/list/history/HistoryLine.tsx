/*
 * Renders either the start of the history, once it is complete, or a button that loads older
 * messages and shows the loading state as its text.
 */
import { useLook } from '../../conversationContext.ts';
import styles from '../list.module.css';
import type { HistoryState } from './useHistory.ts';

/**
 * The error text also goes on the button, which stays enabled, so a click on it calls `onLoad`
 * again.
 */
const TEXTS: Readonly<Record<HistoryState, string>> = {
  ready: 'Load older messages',
  loading: 'Loading older messages…',
  error: 'Could not load older messages. Retry',
};

interface HistoryLineProps {
  readonly isComplete: boolean;
  readonly state: HistoryState;
  onLoad(): void;
}

/** Stands above the oldest message shown. */
export const HistoryLine = ({ isComplete, state, onLoad }: HistoryLineProps) => {
  const { historyStart } = useLook();
  return (
    <div className={styles.history} aria-live="polite">
      {isComplete ? (
        historyStart
      ) : (
        <button type="button" disabled={state === 'loading'} onClick={onLoad}>
          {TEXTS[state]}
        </button>
      )}
    </div>
  );
};
