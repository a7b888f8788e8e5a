import { useEffect, useState } from 'react';
import { mediaUrl } from '#core/platform/origins.ts';
import { Button } from '#ui/controls/Button.tsx';
import { keepFocus } from '#ui/controls/keepFocus.ts';
import { hasFailed, NO_DRAFT, type OutboxMessage, useDrafts } from '../drafts/drafts.ts';
import { removeFromOutbox } from '../drafts/outbox.ts';
import { type Destination, post } from '../drafts/sendDraft.ts';
import { markDraftVisible } from '../drafts/unsentNotice.ts';
import { Quoted } from './Quoted.tsx';
import styles from './quoted.module.css';

/** Most messages have arrived within this time, and are not shown here. */
const SLOW_MS = 1_500;

type WordsAboveProps = {
  readonly draftId: string;
  /** Where the words go. */
  to(): Destination;
};

/** Shows sent texts above the field that take long to arrive or have failed. */
export function WordsAbove({ draftId, to }: WordsAboveProps) {
  const outbox = useDrafts(drafts => (drafts[draftId] ?? NO_DRAFT).outbox);
  useEffect(() => markDraftVisible(draftId), [draftId]);
  const shown = outbox
    // Until it is uploaded, the file is shown in the tray.
    .map(one => (one.state === 'inTray' ? { ...one, file: undefined } : one))
    .filter(({ state, text, attachment, file }) => state !== 'deleting' && (text || attachment || file));
  return (
    shown.length > 0 && (
      <div className={styles.newest}>
        <ul>
          {shown.map(one => (
            <LeftWords
              key={one.id}
              message={one}
              onSendAgain={() => void post(to(), one.id)}
              onGiveUp={() => removeFromOutbox(draftId, one.id)}
            />
          ))}
        </ul>
      </div>
    )
  );
}

type LeftWordsProps = {
  readonly message: OutboxMessage;
  onSendAgain(): void;
  onGiveUp(): void;
};

function LeftWords({ message, onSendAgain, onGiveUp }: LeftWordsProps) {
  const { text, attachment, file, error } = message;
  const isBack = hasFailed(message);
  // A text whose answer was lost while another conversation was open has been slow already.
  const [isShown, setShown] = useState(isBack || message.state === 'unknown');
  // Once shown, it stays until the text has arrived, however short the next try is.
  if (isBack && !isShown) setShown(true);
  useEffect(() => {
    const timer = setTimeout(setShown, SLOW_MS, true);
    return () => clearTimeout(timer);
  }, []);
  if (!isShown) return null;
  const isPicture = (attachment?.type ?? file?.file.type)?.startsWith('image/');
  const name = attachment?.name ?? file?.name;
  return (
    <Quoted
      text={[text, !isPicture && name].filter(Boolean).join('\n')}
      picture={isPicture && <img src={file?.url ?? mediaUrl(attachment?.url ?? '')} alt={name} />}
      note={isBack ? error : 'Sending…'}
      isError={isBack}
    >
      {isBack && (
        <>
          <Button kind="quiet" size="small" onMouseDown={keepFocus} onClick={onSendAgain}>
            Send again
          </Button>
          <Button kind="quiet" size="small" onMouseDown={keepFocus} onClick={onGiveUp}>
            Give up
          </Button>
        </>
      )}
    </Quoted>
  );
}
