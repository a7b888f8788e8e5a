import { X } from 'lucide-react';
import { useEffect } from 'react';
import type { PublicUser } from '#contract/people/session.ts';
import { shortDateTime } from '#core/format.ts';
import type { Conversation, Message } from '#core/messages/conversation.ts';
import { mediaUrl } from '#core/origins.ts';
import { faceOf } from '#parts/face.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { Avatar } from '#ui/people/Avatar.tsx';
import { useConversationState } from '../conversationContext.ts';
import { RichText } from '../markup/MessageText.tsx';
import styles from './direct.module.css';

interface DmPinsPanelProps {
  readonly conversation: Conversation;
  readonly other: PublicUser;
  onClose(): void;
}

/** The messages that two people have pinned. */
export function DmPinsPanel({ conversation, other, onClose }: DmPinsPanelProps) {
  const { loadPins } = conversation;
  useEffect(() => void loadPins(), [loadPins]);
  const pinned = useConversationState(state => state.pinned);
  return (
    <Dialog
      title={
        <>
          📌 Pinned Messages <small className={styles.with}>@{other.displayName}</small>
        </>
      }
      onClose={onClose}
      end={
        <IconButton label="Close" onClick={onClose}>
          <X />
        </IconButton>
      }
    >
      {pinned === null && <p className="dim">Loading…</p>}
      {pinned?.length === 0 && (
        <p className="dim">No pinned messages yet. Hover a message and tap the pin to add one.</p>
      )}
      {pinned?.map(message => {
        const isTheirs = message.authorId === other.id;
        return (
          <article key={message.id} className={`card ${styles.pin}`}>
            {isTheirs ? <Avatar {...faceOf(other)} size={32} /> : <Avatar name="You" size={32} />}
            <div className={styles.who}>
              <b>{isTheirs ? other.displayName : 'You'}</b>
              <time dateTime={message.createdAt}>{shortDateTime(message.createdAt)}</time>
            </div>
            <PinnedContent message={message} />
            <div className={styles.acts}>
              <Button
                kind="warm"
                size="sm"
                onClick={() => {
                  conversation.show(message.id);
                  onClose();
                }}
              >
                Jump
              </Button>
              <Button kind="quiet" size="sm" onClick={() => conversation.pin(message.id, false)}>
                Unpin
              </Button>
            </div>
          </article>
        );
      })}
    </Dialog>
  );
}

function PinnedContent({ message }: { readonly message: Message }) {
  const { content, poll, attachmentUrl, attachmentType, attachmentName } = message;
  const text = poll?.question ?? content;
  return (
    <div className={styles.pinned}>
      {text && (
        <p>
          <RichText content={text} />
        </p>
      )}
      {attachmentUrl &&
        (attachmentType?.startsWith('image/') ? (
          <img src={mediaUrl(attachmentUrl)} alt={attachmentName ?? ''} loading="lazy" />
        ) : (
          <p className="dim">📎 {attachmentName || 'Attachment'}</p>
        ))}
    </div>
  );
}
