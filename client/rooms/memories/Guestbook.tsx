import { X } from 'lucide-react';
import type { FormEvent } from 'react';
import type { Opaque } from '#contract/opaque.ts';
import type { RoomMemory } from '#contract/places/rooms.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import { initials } from '#ui/people/initials.ts';
import styles from './memories.module.css';
import { relativeTimeText } from './relativeTimeText.ts';

const LONGEST_NOTE = 200;

type GuestbookProps = {
  /** Undefined until they are loaded. */
  readonly notes: readonly RoomMemory[] | undefined;
  readonly busy: boolean;
  mayRemove(authorId: string): boolean;
  onRemove(id: Opaque): void;
};

/** What visitors wrote for the host. */
export function Guestbook({ notes, busy, mayRemove, onRemove }: GuestbookProps) {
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
          {mayRemove(authorId) && (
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
  readonly note: string;
  onNote(note: string): void;
  onSign(text: string): void;
};

export function SignForm({ busy, note, onNote, onSign }: SignFormProps) {
  const text = note.trim();
  const sign = (event: FormEvent) => {
    event.preventDefault();
    if (text && !busy) onSign(text);
  };
  return (
    <form className={styles.sign} onSubmit={sign}>
      <Field
        className="grow"
        aria-label="Guestbook note"
        placeholder="Leave a note for the host..."
        maxLength={LONGEST_NOTE}
        value={note}
        onChange={event => onNote(event.target.value)}
      />
      <Button type="submit" disabled={busy || !text}>
        Sign
      </Button>
    </form>
  );
}
