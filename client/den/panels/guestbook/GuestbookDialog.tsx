import { X } from 'lucide-react';
import type { FormEvent } from 'react';
import type { GuestbookNote } from '#contract/places/dens.ts';
import { useAction } from '#core/asking/useAction.ts';
import { useLoaded } from '#core/asking/useLoaded.ts';
import { useEdit } from '#parts/forms/useEdit.ts';
import { type Gift, GUESTBOOK_NOTE_MAX } from '#rules/den/guestbook.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { NoteLine } from '#ui/notices/NoteLine.tsx';
import { denApi } from '../../denApi.ts';
import { PanelDialog } from '../PanelDialog.tsx';
import { Gifts } from './Gifts.tsx';
import styles from './guestbook.module.css';

type NewNote = { readonly text: string; readonly gift: Gift | null };

const NOTHING: NewNote = { text: '', gift: null };

type GuestbookDialogProps = {
  readonly ownerId: string;
  /** Grows with every change of the notes. */
  readonly version: number;
  onClose(): void;
};

/** The notes and gifts that visitors have left in a den. */
export default function GuestbookDialog({ ownerId, version, onClose }: GuestbookDialogProps) {
  const note = useEdit(`note for ${ownerId}`, NOTHING, 'all');
  const { denNotes, addDenNote, deleteDenNote } = denApi;
  const guestbook = useLoaded(ownerId, {
    load: () => denNotes(ownerId),
    explain: () => 'Could not load the guestbook.',
    version,
  });
  const { data } = guestbook;
  const { busy, outcome, run } = useAction();
  /** The room tells of every change, unless its connection is away. */
  const change = (deed: string, send: () => Promise<unknown>) =>
    run({ deed, otherwise: 'Something went wrong.' }, async () => {
      await send().finally(guestbook.reload);
    });
  return (
    <PanelDialog
      over="GUESTBOOK"
      title="Notes and gifts"
      label="Guestbook"
      intro="Leave something small for the room."
      closeLabel="Close guestbook"
      className={styles.guestbook}
      onClose={onClose}
    >
      <NoteForm
        busy={busy}
        note={note}
        onLeave={({ text, gift }) =>
          change('Your guestbook note', () => note.save(() => addDenNote(note.written, ownerId, text, gift)))
        }
      />
      {outcome && <NoteLine {...outcome} />}
      <section aria-label="Entries">
        <Loaded
          from={{ ...guestbook, data: data?.notes }}
          loading={<p className="hint">Loading…</p>}
          empty={<p className="hint">Nothing here yet. Be the first.</p>}
        >
          {notes => (
            <ol className={styles.entries}>
              {notes.map(entry => (
                <Entry
                  key={String(entry.id)}
                  entry={entry}
                  busy={busy}
                  onRemove={
                    entry.mine || data?.canModerate
                      ? () => change('Removing a note', () => deleteDenNote(ownerId, entry.id))
                      : undefined
                  }
                />
              ))}
            </ol>
          )}
        </Loaded>
      </section>
    </PanelDialog>
  );
}

type NoteFormProps = {
  readonly busy: boolean;
  readonly note: ReturnType<typeof useEdit<NewNote>>;
  onLeave(note: NewNote): void;
};

function NoteForm({ busy, note: { fields, edit }, onLeave }: NoteFormProps) {
  const { text, gift } = fields;
  const isEmpty = !text.trim() && !gift;
  function leave(event: FormEvent) {
    event.preventDefault();
    if (!busy && !isEmpty) onLeave(fields);
  }
  return (
    <form className={styles.form} onSubmit={leave}>
      <Field
        aria-label="Note"
        placeholder="Write a note…"
        maxLength={GUESTBOOK_NOTE_MAX}
        value={text}
        onChange={event => edit({ text: event.target.value })}
      />
      <Button type="submit" kind="primary" size="large" disabled={busy || isEmpty}>
        Leave it
      </Button>
      <Gifts chosen={gift} onChoose={next => edit({ gift: next })} />
    </form>
  );
}

type EntryProps = {
  readonly entry: GuestbookNote;
  readonly busy: boolean;
  onRemove?(): void;
};

function Entry({ entry: { authorName, text, gift }, busy, onRemove }: EntryProps) {
  return (
    <li>
      <i aria-hidden="true">{gift ?? '💬'}</i>
      <p title={text || undefined}>
        <b>
          <bdi>{authorName}</bdi>
        </b>
        {text.trim() ? `: ${text}` : ' left a gift'}
      </p>
      {onRemove && (
        <IconButton label="Remove entry" data-tip="Remove" disabled={busy} onClick={onRemove}>
          <X className="icon-small" />
        </IconButton>
      )}
    </li>
  );
}
