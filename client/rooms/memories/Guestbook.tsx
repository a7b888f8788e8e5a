/*
 * Renders the notes of a guestbook and, as a separate component, the form that adds one. Neither
 * sends requests: they call back to the parent, which passes `busy` while an action runs and
 * supplies the updated notes. The form owns the typed text until the parent reports that it was
 * added.
 */
import { X } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import type { Opaque } from '#contract/opaque.ts';
import type { RoomMemory } from '#contract/places/rooms.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import { initials } from '#ui/people/initials.ts';
import styles from './memories.module.css';
import { relativeTimeText } from './relativeTimeText.ts';

/**
 * Applies to the text as typed, including spaces at the ends that are trimmed before sending.
 */
const MAX_NOTE_LENGTH = 200;

type GuestbookProps = {
  /** Undefined until the notes have loaded. */
  readonly notes: readonly RoomMemory[] | undefined;
  readonly busy: boolean;
  /**
   * Asked for each note with its author's ID. The delete button is left out if this returns false.
   */
  canRemove(authorId: string): boolean;
  onRemove(id: Opaque): void;
};

/**
 * While `notes` is undefined, the heading has no number and no hint appears. An empty list shows 0
 * and the hint, so loading isn't mistaken for an empty guestbook.
 */
export function Guestbook({ notes, busy, canRemove, onRemove }: GuestbookProps) {
  return (
    <>
      <h3 className="heading">
        Guestbook <span>{notes?.length}</span>
      </h3>
      {notes?.length === 0 && <EmptyHint emoji="✍️" text="No notes yet. Be the first to sign." />}
      {notes?.map(({ id, authorId, authorName, createdAt, text }) => (
        <article key={String(id)} className={styles.note}>
          <i aria-hidden="true">{initials(authorName, 1)}</i>
          <div>
            <b>
              <bdi>{authorName}</bdi>
            </b>
            <time dateTime={createdAt}>{relativeTimeText(createdAt)}</time>
            <p className="text">{text}</p>
          </div>
          {canRemove(authorId) && (
            <IconButton label="Delete note" disabled={busy} onClick={() => onRemove(id)}>
              <X className="icon-small" />
            </IconButton>
          )}
        </article>
      ))}
    </>
  );
}

type SignFormProps = {
  readonly busy: boolean;
  /** Resolves to true if the note was added. */
  onSign(text: string): Promise<boolean>;
};

export function SignForm({ busy, onSign }: SignFormProps) {
  const [note, setNote] = useState('');
  // A note of only spaces becomes an empty string, which disables the button and stops `sign`.
  const text = note.trim();
  const sign = async (event: FormEvent) => {
    // Without this, the browser would submit the form itself and load a new page.
    event.preventDefault();
    // `note` is the text at the time of submitting, and `now` is the current one. If 'Hi' was sent
    // and the field says 'Hi all' by the time it is added, the newer text stays. It also stays if
    // `onSign` resolves to false.
    if (text && (await onSign(text))) setNote(now => (now === note ? '' : now));
  };
  return (
    <form className={styles.sign} onSubmit={sign}>
      <Field
        className="grow"
        enterKeyHint="send"
        aria-label="Guestbook note"
        placeholder="Leave a note for the host..."
        maxLength={MAX_NOTE_LENGTH}
        value={note}
        onChange={event => setNote(event.target.value)}
      />
      <Button type="submit" disabled={busy || !text}>
        Sign
      </Button>
    </form>
  );
}
