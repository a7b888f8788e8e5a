import { useMemo } from 'react';
import { counted } from '#core/format.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { Button } from '#ui/controls/Button.tsx';
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import { useStateOf } from '../../conversationContext.ts';
import { FoundMessage } from '../FoundMessage.tsx';
import styles from '../tools.module.css';
import type { ChannelTabProps } from './tabProps.ts';

type ThreadsTabProps = Omit<ChannelTabProps, 'onJump'> & {
  /** A thread was opened. */
  onOpen(): void;
};

/** The loaded messages of the channel that were answered, the newest first. */
export function ThreadsTab({ conversation, name, people, onOpen }: ThreadsTabProps) {
  const messages = useStateOf(conversation, state => state.messages);
  const isComplete = useStateOf(conversation, state => state.isComplete);
  const threads = useMemo(
    () => messages.filter(({ replyCount = 0 }) => replyCount > 0).reverse(),
    [messages],
  );
  if (messages.length === 0 && !isComplete) return <p className={styles.waiting}>Loading…</p>;
  if (threads.length === 0) {
    const text = `No threads in #${name} yet. Open a message’s ⋯ menu and choose Reply in thread.`;
    return <EmptyHint emoji="🧵" text={text} />;
  }
  return (
    <div className={`scroll ${styles.list}`}>
      <span className={styles.count}>Threads · {threads.length}</span>
      {threads.map(root => (
        <FoundMessage key={root.id} message={root} people={people}>
          <small>{counted(root.replyCount ?? 0, 'reply', 'replies')}</small>
          <Button
            kind="quiet"
            size="small"
            className={styles.go}
            onClick={() => {
              openDialog('thread', { channelId: conversation.id, root });
              onOpen();
            }}
          >
            Open thread
          </Button>
        </FoundMessage>
      ))}
    </div>
  );
}
