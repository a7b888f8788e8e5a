import { Skeleton } from '#ui/notices/Skeleton.tsx';
import { useLook } from '../conversationContext.ts';
import { HistoryLine } from './history/HistoryLine.tsx';
import type { History } from './history/useHistory.ts';
import styles from './list.module.css';

interface ListHeadProps {
  readonly isEmpty: boolean;
  readonly history: Pick<History, 'isOpened' | 'isComplete' | 'state' | 'open'>;
  onLoadOlder(): void;
}

/** What stands above the messages, or in their place. */
export function ListHead({ isEmpty, history, onLoadOlder }: ListHeadProps) {
  const { emptyText } = useLook();
  const { isOpened, isComplete, state, open } = history;
  if (!isEmpty) {
    return <HistoryLine isComplete={isComplete} state={isOpened ? state : 'loading'} onLoad={onLoadOlder} />;
  }
  if (!isOpened) return <Skeleton rows={6} />;
  if (!isComplete) return <HistoryLine isComplete={false} state="error" onLoad={open} />;
  return <p className={styles.empty}>{emptyText}</p>;
}
