import { X } from 'lucide-react';
import { useEffect } from 'react';
import type { PublicUser } from '#contract/people/session.ts';
import type { Conversation, Message } from '#core/messages/conversation.ts';
import { mediaUrl } from '#core/platform/origins.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { useConversationState } from '../conversationContext.ts';
import { RichText } from '../markup/MessageText.tsx';
import { FoundMessage } from '../tools/FoundMessage.tsx';
import styles from './direct.module.css';

type DmPinsPanelProps = {
  readonly conversation: Conversation;
  readonly other: PublicUser;
  onClose(): void;
};

/** The messages that two people have pinned. */
export default function DmPinsPanel({ conversation, other, onClose }: DmPinsPanelProps) {
  const { loadPins } = conversation;
  const pinned = useConversationState(state => state.pinned);
  const isForgotten = pinned === null;
  // biome-ignore lint/correctness/useExhaustiveDependencies: after a cut they are forgotten
  useEffect(() => void loadPins(), [loadPins, isForgotten]);
  // Whoever is missing here is the reader.
  const people = new Map([[other.id, other]]);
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
      {pinned?.map(message => (
        <FoundMessage
          key={message.id}
          message={{ ...message, authorDisplayName: 'You' }}
          people={people}
          hidesBlocked={false}
          body={<PinnedContent message={message} />}
          onJump={() => {
            conversation.show(message.id);
            onClose();
          }}
        >
          <Button kind="quiet" size="small" onClick={() => conversation.pin(message.id, false)}>
            Unpin
          </Button>
        </FoundMessage>
      ))}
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
