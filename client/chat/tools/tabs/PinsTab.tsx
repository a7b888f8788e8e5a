import { useEffect } from 'react';
import { useRights } from '#core/servers/currentServer.ts';
import { Button } from '#ui/controls/Button.tsx';
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import { useStateOf } from '../../conversationContext.ts';
import { FoundMessage } from '../FoundMessage.tsx';
import styles from '../tools.module.css';
import type { ChannelTabProps } from './tabProps.ts';

/** The channel's pinned messages. */
export function PinsTab({ conversation, name, people, onJump }: ChannelTabProps) {
  const { id: channelId, loadPins, pin } = conversation;
  const canPin = useRights()?.canPin;
  const pinned = useStateOf(conversation, state => state.pinned);
  const isForgotten = pinned === null;
  // biome-ignore lint/correctness/useExhaustiveDependencies: after a cut they are forgotten
  useEffect(() => void loadPins(), [loadPins, isForgotten]);
  if (!pinned) return <p className={styles.waiting}>Loading…</p>;
  if (pinned.length === 0) {
    const text = `No pinned messages in #${name} yet. Open a message’s ⋯ menu to pin it.`;
    return <EmptyHint emoji="📌" text={text} />;
  }
  return (
    <div className={`scroll ${styles.list}`}>
      <span className={styles.count}>Pinned · {pinned.length}</span>
      {pinned.map(message => (
        <FoundMessage
          key={message.id}
          message={message}
          people={people}
          onJump={() => onJump({ id: message.id, channelId })}
        >
          {canPin && (
            <Button kind="quiet" size="small" onClick={() => void pin(message.id, false)}>
              Unpin
            </Button>
          )}
        </FoundMessage>
      ))}
    </div>
  );
}
