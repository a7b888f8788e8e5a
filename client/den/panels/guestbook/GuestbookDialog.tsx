/*
 * Shows a den's guestbook: a form for a note, a gift or both, above the list of entries. The
 * dialog owns the loaded notes and a single action runner, and passes both down, so adding and
 * removing share one busy state and one line for the outcome. Either request is followed by a
 * reload, whether it succeeded or failed, so the list comes from the server and is never edited
 * locally.
 */
import { X } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import type { GuestbookNote } from '#contract/places/dens.ts';
import { useAction } from '#core/actions/useAction.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { type Gift, GUESTBOOK_NOTE_MAX } from '#rules/den/guestbook.ts';
import { isBlank } from '#rules/text/cleanName.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { NoteLine } from '#ui/notices/NoteLine.tsx';
import { denApi } from '../../denApi.ts';
import { PanelDialog } from '../PanelDialog.tsx';
import { Gifts } from './Gifts.tsx';
import styles from './guestbook.module.css';

type GuestbookDialogProps = {
  readonly ownerId: string;
  /** Increases whenever the notes change. */
  readonly version: number;
  onClose(): void;
};

/** Shows the notes and gifts that visitors left in a den, and lets the user add one. */
export default function GuestbookDialog({ ownerId, version, onClose }: GuestbookDialogProps) {
  const { denNotes, deleteDenNote } = denApi;
  const guestbook = useLoaded(ownerId, {
    load: () => denNotes(ownerId),
    getErrorText: () => 'Could not load the guestbook.',
    version,
  });
  // Undefined until the notes have loaded, hence the optional access to `notes` and `canModerate`
  // below.
  const { data } = guestbook;
  const { isBusyWith, outcome, run } = useAction();
  return (
    <PanelDialog
      overline="GUESTBOOK"
      title="Notes and gifts"
      label="Guestbook"
      intro="Leave something small for the room."
      closeLabel="Close guestbook"
      className={styles.guestbook}
      onClose={onClose}
    >
      <NoteForm ownerId={ownerId} busy={isBusyWith('')} run={run} reload={guestbook.reload} />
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
                  busy={isBusyWith('')}
                  onRemove={
                    entry.mine || data?.canModerate
                      ? () =>
                          run({ errorText: 'Something went wrong.' }, () =>
                            deleteDenNote(ownerId, entry.id).finally(guestbook.reload),
                          )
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
  readonly ownerId: string;
  readonly busy: boolean;
  /**
   * The dialog's own runner, not a second one, so that a failed submission is reported in the
   * dialog's outcome line.
   */
  readonly run: ReturnType<typeof useAction>['run'];
  /**
   * Its promise is returned to `finally`, so the action stays pending until the reload has
   * settled, and a rejected reload makes the action fail too.
   */
  reload(): Promise<unknown>;
};

function NoteForm({ ownerId, busy, run, reload }: NoteFormProps) {
  const [text, setText] = useState('');
  const [gift, setGift] = useState<Gift | null>(null);
  // A gift without text is a valid entry, and so is text without a gift. Text that counts as blank
  // isn't enough by itself.
  const isEmpty = isBlank(text) && !gift;
  const add = async (event: FormEvent) => {
    // Comes before the check for an empty entry, because the browser would otherwise submit the
    // form itself and reload the page.
    event.preventDefault();
    if (isEmpty) return;
    // Reload the notes here, because the room's events only do that while its connection is up.
    const isAdded = await run({ errorText: 'Something went wrong.' }, () =>
      denApi.addDenNote(ownerId, text, gift).finally(reload),
    );
    // After a failure, the text and the gift stay in the form, so the user can try again.
    if (!isAdded) return;
    // The field stays editable during the request, and `text` is still what was submitted. If 'Hi'
    // was sent and the field now says 'Hi there', the longer text is kept; an unchanged 'Hi' is
    // cleared.
    setText(now => (now === text ? '' : now));
    setGift(null);
  };
  return (
    <form className={styles.form} onSubmit={add}>
      <Field
        enterKeyHint="send"
        aria-label="Note"
        placeholder="Write a note…"
        maxLength={GUESTBOOK_NOTE_MAX}
        value={text}
        onChange={event => setText(event.target.value)}
      />
      <Button type="submit" kind="primary" size="large" disabled={busy || isEmpty}>
        Leave it
      </Button>
      <Gifts chosen={gift} onChoose={setGift} />
    </form>
  );
}

type EntryProps = {
  readonly entry: GuestbookNote;
  readonly busy: boolean;
  /**
   * Passed only for the user's own notes, or for all notes if the user can moderate. Without it,
   * the entry has no remove button.
   */
  onRemove?(): void;
};

/**
 * An entry whose text is empty or only spaces reads as "left a gift" after the name. The name is
 * wrapped in `bdi` so that a right-to-left name doesn't reorder the colon and text after it.
 */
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
