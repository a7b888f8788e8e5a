/*
 * Chooses what stands at the top of a message list, depending on whether it has messages and how
 * far the history has loaded. Above messages, that is the start of the history or a button for
 * older ones. An empty list gets a skeleton, a failure with a retry, or a hint, in that order of
 * checks.
 */
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import { Failure } from '#ui/notices/Failure.tsx';
import { Skeleton } from '#ui/notices/Skeleton.tsx';
import { useConversationAppearance } from '../conversationContext.ts';
import type { History, HistoryState } from './history/useHistory.ts';
import styles from './list.module.css';

const TEXTS: Readonly<Record<HistoryState, string>> = {
  ready: 'Load older messages',
  loading: 'Loading older messages…',
  error: 'Could not load older messages. Retry',
};

type HistoryLineProps = {
  readonly isComplete: boolean;
  readonly state: HistoryState;
  onLoad(): void;
};

/** The line above the oldest message shown. */
const HistoryLine = ({ isComplete, state, onLoad }: HistoryLineProps) => {
  const { historyStart } = useConversationAppearance();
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

type ListHeadProps = {
  readonly isEmpty: boolean;
  readonly history: Pick<History, 'isOpened' | 'isComplete' | 'state' | 'open'>;
  onLoadOlder(): void;
};

/** The top of the list: the history line, or a placeholder if there are no messages. */
export function ListHead({ isEmpty, history, onLoadOlder }: ListHeadProps) {
  const { emptyText } = useConversationAppearance();
  const { isOpened, isComplete, state, open } = history;
  if (!isEmpty) {
    // Until the history is opened, its own state is replaced with 'loading', which disables the
    // button.
    return <HistoryLine isComplete={isComplete} state={isOpened ? state : 'loading'} onLoad={onLoadOlder} />;
  }
  // Must come before the check of `isComplete`, or an unopened history that isn't complete would
  // be shown as a failure.
  if (!isOpened) return <Skeleton rows={6} />;
  // Opened, but neither messages nor a known start: the retry calls `open`, not `onLoadOlder`.
  if (!isComplete) return <Failure text="Could not load the messages." onRetry={open} />;
  return (
    <div className={styles.beginning}>
      <EmptyHint emoji="👋" text={emptyText} />
    </div>
  );
}
