/*
 * Shows the pinned messages of a direct conversation in a dialog. Pins hands the list to a render
 * function, which turns each message into a FoundMessage with PinnedContent as its body and an
 * UnpinButton as its child. Jumping to a message acts on the same conversation object that the
 * list and the unpin button use, then closes the dialog through the parent.
 */
import { X } from 'lucide-react';
import type { PublicUser } from '#contract/people/session.ts';
import type { Conversation, Message } from '#core/messages/conversation.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { RichText } from '../markup/MessageText.tsx';
import { FoundMessage } from '../tools/FoundMessage.tsx';
import { Pins, UnpinButton } from '../tools/Pins.tsx';
import styles from './direct.module.css';

type DmPinsPanelProps = {
  readonly conversation: Conversation;
  readonly other: PublicUser;
  onClose(): void;
};

export default function DmPinsPanel({ conversation, other, onClose }: DmPinsPanelProps) {
  // The reader isn't in this map, because the panel calls them "You".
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
      <Pins
        conversation={conversation}
        loading={<p className="dim">Loading…</p>}
        empty={<p className="dim">No pinned messages yet. Hover a message and tap the pin to add one.</p>}
      >
        {pinned =>
          pinned.map(message => (
            <FoundMessage
              key={message.id}
              message={{ ...message, authorDisplayName: 'You' }}
              people={people}
              hidesBlocked={false}
              body={<PinnedContent message={message} />}
              onJump={() => {
                // The result isn't awaited, so the dialog closes without waiting for the message
                // to appear.
                conversation.show(message.id);
                onClose();
              }}
            >
              <UnpinButton conversation={conversation} messageId={message.id} />
            </FoundMessage>
          ))
        }
      </Pins>
    </Dialog>
  );
}

function PinnedContent({ message }: { readonly message: Message }) {
  const { content, poll, attachmentUrl, attachmentType, attachmentName, attachmentSpoiler } = message;
  // A poll's question takes the place of the content. An empty question stays empty, because ??
  // falls back only on null or undefined, and the paragraph is then left out.
  const text = poll?.question ?? content;
  // A picture marked as a spoiler isn't shown: 'image/png' with attachmentSpoiler set gives the
  // line with the file name. An attachment without a type ends there too.
  const isPicture = attachmentType?.startsWith('image/') && !attachmentSpoiler;
  return (
    <div className={styles.pinned}>
      {text && (
        <p className="text">
          <RichText content={text} />
        </p>
      )}
      {attachmentUrl &&
        (isPicture ? (
          <img src={getMediaUrl(attachmentUrl)} alt={attachmentName ?? ''} loading="lazy" />
        ) : (
          <p className="dim">📎 {attachmentName || 'Attachment'}</p>
        ))}
    </div>
  );
}
