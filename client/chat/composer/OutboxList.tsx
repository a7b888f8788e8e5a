import { useEffect, useState } from 'react';
import { getMediaUrl } from '#core/platform/origins.ts';
import { Button } from '#ui/controls/Button.tsx';
import { keepFocus } from '#ui/controls/keepFocus.ts';
import { hasFailed, NO_DRAFT, type OutboxMessage, useDrafts } from '../drafts/drafts.ts';
import { removeFromOutbox } from '../drafts/outbox.ts';
import { type Destination, post } from '../drafts/sendDraft.ts';
import { markDraftVisible } from '../drafts/unsentNotice.ts';
import { OutgoingText } from './OutgoingText.tsx';
import styles from './outgoingText.module.css';

/** Messages that arrive within this time are not shown here. */
const SLOW_MS = 1_500;

type OutboxListProps = {
  readonly draftId: string;
  to(): Destination;
};

/** Messages that take long to arrive or have failed, shown above the field. */
export function OutboxList({ draftId, to }: OutboxListProps) {
  const outbox = useDrafts(drafts => (drafts[draftId] ?? NO_DRAFT).outbox);
  useEffect(() => markDraftVisible(draftId), [draftId]);
  const visible = outbox
    // Leave out a file that is still being uploaded, because the tray shows it.
    .map(one => (one.state === 'inTray' ? { ...one, file: undefined } : one))
    .filter(({ state, text, attachment, file }) => state !== 'deleting' && (text || attachment || file));
  return (
    visible.length > 0 && (
      <div className={styles.newest}>
        <ul>
          {visible.map(one => (
            <OutboxRow
              key={one.id}
              message={one}
              onSendAgain={() => void post(to(), one.id)}
              onDiscard={() => removeFromOutbox(draftId, one.id)}
            />
          ))}
        </ul>
      </div>
    )
  );
}

type OutboxRowProps = {
  readonly message: OutboxMessage;
  onSendAgain(): void;
  onDiscard(): void;
};

function OutboxRow({ message, onSendAgain, onDiscard }: OutboxRowProps) {
  const { text, attachment, file, error } = message;
  const isUnsent = hasFailed(message);
  // A message whose response was lost has already taken long, so it is shown immediately.
  const [isShown, setShown] = useState(isUnsent || message.state === 'unknown');
  // Once shown, the row stays until the message has arrived, even if the next try is quick.
  if (isUnsent && !isShown) setShown(true);
  useEffect(() => {
    const timer = setTimeout(setShown, SLOW_MS, true);
    return () => clearTimeout(timer);
  }, []);
  if (!isShown) return null;
  const isPicture = (attachment?.type ?? file?.file.type)?.startsWith('image/');
  const name = attachment?.name ?? file?.name;
  return (
    <OutgoingText
      text={[text, !isPicture && name].filter(Boolean).join('\n')}
      picture={isPicture && <img src={file?.url ?? getMediaUrl(attachment?.url ?? '')} alt={name} />}
      note={isUnsent ? error : 'Sending…'}
      isError={isUnsent}
    >
      {isUnsent && (
        <>
          <Button kind="quiet" size="small" onMouseDown={keepFocus} onClick={onSendAgain}>
            Send again
          </Button>
          <Button kind="quiet" size="small" onMouseDown={keepFocus} onClick={onDiscard}>
            Discard
          </Button>
        </>
      )}
    </OutgoingText>
  );
}
