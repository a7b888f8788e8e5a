import { Play } from 'lucide-react';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import styles from './music.module.css';
import type { useDj } from './useDj.ts';

const MAX_REQUEST_LENGTH = 300;

export function AskDj({ song }: Pick<ReturnType<typeof useDj>, 'song'>) {
  return (
    <>
      <form className={styles.ask} onSubmit={song.submit}>
        <Field
          aria-label="Song name or link"
          placeholder="Song name or link…"
          maxLength={MAX_REQUEST_LENGTH}
          hint={song.quote}
          value={song.fields.text}
          onChange={event => song.edit({ text: event.target.value })}
        />
        <Button type="submit" size="large" kind="primary" disabled={song.isEmpty}>
          <Play className="icon-small" />
          Play
        </Button>
      </form>
      <p className="hint">
        The Quorvel DJ joins this room and plays for everyone in it. YouTube names and links work. The sound
        comes from the record player: the farther you walk, the quieter it gets.
      </p>
    </>
  );
}
