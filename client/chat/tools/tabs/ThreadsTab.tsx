/*
 * Lists the threads of one channel, taken from the messages its conversation already holds rather
 * than from a request of its own. While there are no messages and the history is not complete, a
 * loader opens the conversation. The loaded messages then arrive through the conversation's state,
 * which renders the tab again with the list or a hint.
 */
import { useMemo } from 'react';
import { useLoaded } from '#core/loading/useLoaded.ts';
import type { Conversation } from '#core/messages/conversation.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { formatCount } from '#core/text/format.ts';
import { Button } from '#ui/controls/Button.tsx';
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import { Failure } from '#ui/notices/Failure.tsx';
import { useStateOf } from '../../conversationContext.ts';
import { FoundMessage } from '../FoundMessage.tsx';
import styles from '../tools.module.css';
import type { ChannelTabProps } from './tabProps.ts';

type ThreadsTabProps = Omit<ChannelTabProps, 'onJump'> & {
  onOpen(): void;
};

/** The channel's loaded messages that have replies, the newest first. */
export function ThreadsTab({ conversation, name, people, onOpen }: ThreadsTabProps) {
  const messages = useStateOf(conversation, state => state.messages);
  const isComplete = useStateOf(conversation, state => state.isComplete);
  // Filtering makes a new array, so reversing it in place leaves the conversation's own messages
  // in order. A message without a reply count is taken as having none.
  const threads = useMemo(
    () => messages.filter(({ replyCount = 0 }) => replyCount > 0).reverse(),
    [messages],
  );
  // An empty channel whose history is complete goes past this to the hint, instead of waiting for
  // messages that will not come.
  if (messages.length === 0 && !isComplete) return <MessagesLoader conversation={conversation} />;
  if (threads.length === 0) {
    // As long as older messages are not loaded, the hint only speaks for what was searched: with
    // one message loaded it reads "No threads in the newest 1 message of #name yet".
    const searched = isComplete ? '' : `the newest ${formatCount(messages.length, 'message')} of `;
    const text = `No threads in ${searched}#${name} yet. Open a message’s ⋯ menu and choose Reply in thread.`;
    return <EmptyHint emoji="🧵" text={text} />;
  }
  return (
    <div className={`scroll ${styles.list}`}>
      <span className={styles.count}>Threads · {threads.length}</span>
      {threads.map(root => (
        <FoundMessage key={root.id} message={root} people={people}>
          <small>{formatCount(root.replyCount ?? 0, 'reply', 'replies')}</small>
          <Button
            kind="quiet"
            size="small"
            className={styles.go}
            onClick={() => {
              // The dialog gets the root message itself besides the channel id. Only then is the
              // owner of the tab told that a thread was opened.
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

/** Shown until the channel's messages are loaded. The chat beside it loads them too, and both share one request. */
function MessagesLoader({ conversation }: { conversation: Conversation }) {
  const { error, reload } = useLoaded(conversation.id, {
    load: async () => {
      // A conversation that cannot be opened answers false instead of rejecting. Throwing turns
      // that into a failure, which gives the tab an error to show and a retry.
      if (!(await conversation.open())) throw new Error('Could not load the messages.');
    },
  });
  if (error) return <Failure text={error} onRetry={reload} />;
  return <p className={styles.waiting}>Loading…</p>;
}
