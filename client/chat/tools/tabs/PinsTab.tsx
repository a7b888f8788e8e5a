/*
 * Shows a channel's pinned messages under a count, each with a way to jump to it. Pins takes the
 * waiting and empty views and hands the pinned messages to the render function, while the jump
 * combines the message id with the conversation's id as the channel.
 */
import { usePermissions } from '#core/servers/currentServer.ts';
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import { FoundMessage } from '../FoundMessage.tsx';
import { Pins, UnpinButton } from '../Pins.tsx';
import styles from '../tools.module.css';
import type { ChannelTabProps } from './tabProps.ts';

export function PinsTab({ conversation, name, people, onJump }: ChannelTabProps) {
  // When there are no permissions to read, this is undefined and the unpin button is left out.
  const canPin = usePermissions()?.canPin;
  const hint = `No pinned messages in #${name} yet. Open a message’s ⋯ menu to pin it.`;
  return (
    <div className={`scroll ${styles.list}`}>
      <Pins
        conversation={conversation}
        loading={<p className={styles.waiting}>Loading…</p>}
        empty={<EmptyHint emoji="📌" text={hint} />}
      >
        {pinned => (
          <>
            <span className={styles.count}>Pinned · {pinned.length}</span>
            {pinned.map(message => (
              <FoundMessage
                key={message.id}
                message={message}
                people={people}
                isReadHere
                onJump={() => onJump({ id: message.id, channelId: conversation.id })}
              >
                {canPin && <UnpinButton conversation={conversation} messageId={message.id} />}
              </FoundMessage>
            ))}
          </>
        )}
      </Pins>
    </div>
  );
}
