import { X } from 'lucide-react';
import type { Dispatch, FormEvent, SetStateAction } from 'react';
import type { GuestbookNote } from '#contract/places/dens.ts';
import { type Gift, GUESTBOOK_NOTE_MAX } from '#rules/den/guestbook.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { NoteLine } from '#ui/notices/NoteLine.tsx';
import { denApi } from '../../denApi.ts';
import { PanelDialog } from '../PanelDialog.tsx';
import { useChange } from '../useChange.ts';
import { useLoaded } from '../useLoaded.ts';
import { Gifts } from './Gifts.tsx';
import styles from './guestbook.module.css';

/** What a visitor has not left yet. It waits for them while they are in the den. */
export type NoteDraft = { readonly text: string; readonly gift: Gift | null };

type GuestbookDialogProps = {
  readonly ownerId: string;
  /** Grows with every change of the notes. */
  readonly version: number;
  readonly draft: NoteDraft;
  readonly setDraft: Dispatch<SetStateAction<NoteDraft>>;
  onClose(): void;
};

/** The notes and gifts that visitors have left in a den. */
export default function GuestbookDialog({
  ownerId,
  version,
  draft,
  setDraft,
  onClose,
}: GuestbookDialogProps) {
  const { denNotes: load, addDenNote, deleteDenNote } = denApi;
  const failure = 'Could not load the guestbook.';
  const { data, error, reload } = useLoaded({ load, ownerId, version, failure });
  const { isBusy, note, run } = useChange();
  /** The room tells of every change, unless its connection is away. */
  const change = (send: () => Promise<unknown>) =>
    run(async () => {
      await send();
      await reload();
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
        busy={isBusy}
        draft={draft}
        setDraft={setDraft}
        onLeave={({ text, gift }) => change(() => addDenNote(ownerId, text, gift))}
      />
      {note && <NoteLine {...note} />}
      {error && <NoteLine text={error} isError />}
      <section aria-label="Entries">
        {!data && !error && <p className="hint">Loading…</p>}
        {data?.notes.length === 0 && <p className="hint">Nothing here yet. Be the first.</p>}
        <ol className={styles.entries}>
          {data?.notes.map(entry => (
            <Entry
              key={String(entry.id)}
              entry={entry}
              busy={isBusy}
              onRemove={
                entry.mine || data.canModerate
                  ? () => change(() => deleteDenNote(ownerId, entry.id))
                  : undefined
              }
            />
          ))}
        </ol>
      </section>
    </PanelDialog>
  );
}

type NoteFormProps = Pick<GuestbookDialogProps, 'draft' | 'setDraft'> & {
  readonly busy: boolean;
  /** Gives whether it was left. */
  onLeave(draft: NoteDraft): Promise<boolean>;
};

function NoteForm({ busy, draft, setDraft, onLeave }: NoteFormProps) {
  const { text, gift } = draft;
  const isEmpty = !text.trim() && !gift;
  async function leave(event: FormEvent) {
    event.preventDefault();
    if (busy || isEmpty || !(await onLeave(draft))) return;
    // More may have been written or chosen meanwhile.
    setDraft(now => ({
      text: now.text === text ? '' : now.text,
      gift: now.gift === gift ? null : now.gift,
    }));
  }
  return (
    <form className={styles.form} onSubmit={leave}>
      <Field
        aria-label="Note"
        placeholder="Write a note…"
        maxLength={GUESTBOOK_NOTE_MAX}
        value={text}
        onChange={event => setDraft({ ...draft, text: event.target.value })}
      />
      <Button type="submit" kind="primary" size="large" disabled={busy || isEmpty}>
        Leave it
      </Button>
      <Gifts chosen={gift} onChoose={next => setDraft({ ...draft, gift: next })} />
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
