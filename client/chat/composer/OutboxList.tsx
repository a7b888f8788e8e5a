/*
 * Shows the messages of a draft's outbox that are slow to arrive. Each one gets a row at once, but
 * the row renders nothing until its own timer has run out, so a message that leaves the outbox
 * before then is never seen.
 */
import { useEffect, useState } from 'react';
import { getMediaUrl } from '#core/platform/origins.ts';
import { NO_DRAFT, type OutboxMessage, useDrafts } from '../drafts/drafts.ts';
import styles from './outboxList.module.css';

/** Messages that arrive within this time are not shown here. */
const SLOW_MS = 1_500;

/** Messages that take long to arrive, shown above the field. The tray shows their files. */
export function OutboxList({ draftId }: { readonly draftId: string }) {
  const outbox = useDrafts(drafts => (drafts[draftId] ?? NO_DRAFT).outbox);
  // Leaves out messages that consist only of files.
  const shown = outbox.filter(({ text, gif }) => text || gif);
  return (
    shown.length > 0 && (
      <div className={styles.newest}>
        <ul>
          {shown.map(message => (
            <OutboxRow key={message.id} {...message} />
          ))}
        </ul>
      </div>
    )
  );
}

function OutboxRow({ text, gif }: OutboxMessage) {
  const [isShown, setShown] = useState(false);
  useEffect(() => {
    // The third argument is passed on, so this calls `setShown(true)`. If the message is gone
    // after 800 ms, the cleanup stops the timer first.
    const timer = setTimeout(setShown, SLOW_MS, true);
    return () => clearTimeout(timer);
  }, []);
  return (
    isShown && (
      <li className={styles.quoted}>
        {gif && <img src={getMediaUrl(gif.url)} alt={gif.name} />}
        <div className={styles.words}>
          {text && <q className="scroll text">{text}</q>}
          <small role="status">Sending…</small>
        </div>
      </li>
    )
  );
}
