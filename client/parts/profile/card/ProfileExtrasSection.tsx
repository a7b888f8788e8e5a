/*
 * Shows a profile's theme song and its sticky notes, each only if there is something to see or do.
 * The song player is created on request and removed again to stop it. Adding and removing notes
 * share one action, so they also share one line for the outcome. Both finish by calling `reload`,
 * and the list changes only when new extras arrive from the parent.
 */
import { ArrowUpRight, Play, Square } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import type { NoteColor, ProfileExtras, StickyNote } from '#contract/people/profiles.ts';
import { useAction } from '#core/actions/useAction.ts';
import { NOTE_COLORS } from '#core/people/profileExtras.ts';
import { isWebPage, themeSongEmbedUrl } from '#core/people/themeSong.ts';
import { api } from '#core/requests/api.ts';
import { useAuth } from '#core/session/auth.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { SongPlayer } from '../SongPlayer.tsx';
import styles from './extras.module.css';

type ProfileExtrasSectionProps = {
  userId: string;
  extras: ProfileExtras;
  /**
   * Fetches the extras again. The note actions wait for the promise it returns.
   */
  reload(): Promise<unknown>;
};

/** A person's theme song, and the notes that friends have left on their profile. */
export function ProfileExtrasSection({ userId, extras, reload }: ProfileExtrasSectionProps) {
  const { themeSongUrl, notes, canNote } = extras;
  // A viewer who may leave a note still gets the section when it is empty, because the form is in
  // it.
  if (!themeSongUrl && notes.length === 0 && !canNote) return null;
  return (
    <div className={styles.extras}>
      {themeSongUrl && <ThemeSong key={themeSongUrl} url={themeSongUrl} title={extras.themeSongTitle} />}
      {(notes.length > 0 || canNote) && <Notes userId={userId} extras={extras} reload={reload} />}
    </div>
  );
}

/**
 * The parent uses the address as the key, so a new song starts with a fresh, stopped player.
 */
function ThemeSong({ url, title }: { url: string; title: string | null }) {
  const [isPlaying, setIsPlaying] = useState(false);
  // Without an embeddable address there is no play button, and the title is still shown. The link
  // beside it has its own test, so a song can have a link but no player.
  const player = themeSongEmbedUrl(url);
  return (
    <section>
      <h3>Theme song</h3>
      <div className={styles.song}>
        {player && (
          <IconButton
            label={isPlaying ? 'Stop theme song' : 'Play theme song'}
            aria-pressed={isPlaying}
            onClick={() => setIsPlaying(!isPlaying)}
          >
            {isPlaying ? <Square className="icon-small" /> : <Play className="icon-small" />}
          </IconButton>
        )}
        <b className="grow truncate" title={title || url}>
          {title || 'My theme song'}
        </b>
        {isWebPage(url) && (
          <a href={url} target="_blank" rel="noopener noreferrer">
            Open <ArrowUpRight className="icon-tiny" />
          </a>
        )}
      </div>
      {isPlaying && player && <SongPlayer src={player} lazy />}
    </section>
  );
}

/** Returns a small angle in degrees, so that notes beside each other are tilted differently. */
const getTilt = (position: number) => ((position * 37) % 7) - 3;

/**
 * Notes are tilted by their place in the list: positions 0 to 4 give -3, -1, 1, 3 and -2 degrees.
 * The result stays between -3 and 3, and removing a note can change the tilt of those after it.
 */
function Notes({ userId, extras: { notes, canNote, canModerate }, reload }: ProfileExtrasSectionProps) {
  const ownId = useAuth(({ user }) => user?.id);
  // Held here and not in the form, so that removing and adding report to the same place.
  const { isBusyWith, outcome, run } = useAction();
  // `finally` reloads after a failure too, which brings the list up to date if the note was
  // already gone. The action lasts until the reload ends, and a rejected reload makes the whole
  // action reject.
  const remove = ({ id }: StickyNote) =>
    run({ errorText: 'Could not remove the note.', changed: id }, () =>
      api.deleteProfileNote(userId, id).finally(reload),
    );
  return (
    <section>
      <h3>Sticky notes</h3>
      {notes.length > 0 && (
        <ul className={styles.notes}>
          {notes.map((note, position) => (
            <li key={note.id} data-color={note.color} style={{ '--tilt': `${getTilt(position)}deg` }}>
              <p className="text">{note.text}</p>
              <small className="truncate">{note.authorName}</small>
              {(canModerate || note.authorId === ownId) && (
                <button
                  type="button"
                  title="Remove note"
                  aria-label="Remove note"
                  onClick={() => remove(note)}
                >
                  ×
                </button>
              )}
            </li>
          ))}
        </ul>
      )}
      {canNote && <NewNote key={userId} userId={userId} reload={reload} busy={isBusyWith('')} run={run} />}
      {outcome && <OutcomeLine {...outcome} />}
    </section>
  );
}

/**
 * The form gets the action from `Notes` and has no outcome display of its own.
 */
type NewNoteProps = Pick<ProfileExtrasSectionProps, 'userId' | 'reload'> & {
  readonly busy: boolean;
  readonly run: ReturnType<typeof useAction>['run'];
};

function NewNote({ userId, reload, busy, run }: NewNoteProps) {
  const [text, setText] = useState('');
  const [color, setColor] = useState<NoteColor>('yellow');
  const add = async (event: FormEvent) => {
    // Stops the browser from submitting the form itself, which would load the page again.
    event.preventDefault();
    // Takes a copy of the trimmed text and the colour now, so that later changes to the form don't
    // alter the note being sent.
    const note = { text: text.trim(), color };
    // The button is already disabled for blank text, but this check keeps the rule within the
    // handler as well.
    if (!note.text) return;
    const isAdded = await run({ errorText: 'Could not add the note.' }, () =>
      api.addProfileNote(userId, note).finally(reload),
    );
    // Clears the field only if it still holds the text that was sent. If "hi" was sent and the
    // user has typed "hi again" by the time it finishes, the new text stays. After a failure
    // nothing is cleared, so the user can try again. The chosen colour is kept either way.
    if (isAdded) setText(now => (now === text ? '' : now));
  };
  return (
    <form className={styles.stick} onSubmit={add}>
      <Field
        size="small"
        enterKeyHint="send"
        value={text}
        onChange={event => setText(event.target.value)}
        maxLength={140}
        placeholder="Leave a little note…"
        aria-label="Sticky note text"
      />
      <div className="row">
        {NOTE_COLORS.map(choice => (
          <button
            key={choice}
            type="button"
            className={styles.color}
            data-color={choice}
            aria-label={`${choice} note`}
            aria-pressed={choice === color}
            onClick={() => setColor(choice)}
          />
        ))}
        <span className="grow" />
        <Button type="submit" size="small" disabled={busy || !text.trim()}>
          Stick it
        </Button>
      </div>
    </form>
  );
}
