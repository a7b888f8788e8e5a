import { Play } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import styles from './music.module.css';

const LONGEST_REQUEST = 300;

type AskDjProps = {
  readonly busy: boolean;
  /** Gives whether the bot has heard it. */
  onAsk(song: string): Promise<boolean>;
};

/** Where people ask the music bot for a song. */
export function AskDj({ busy, onAsk }: AskDjProps) {
  const [request, setRequest] = useState('');
  const song = request.trim();
  async function ask(event: FormEvent) {
    event.preventDefault();
    // The next song may have been typed meanwhile.
    if (song && !busy && (await onAsk(song))) setRequest(now => (now === request ? '' : now));
  }
  return (
    <>
      <form className={styles.ask} onSubmit={ask}>
        <Field
          aria-label="Song name or link"
          placeholder="Song name or link…"
          maxLength={LONGEST_REQUEST}
          value={request}
          onChange={event => setRequest(event.target.value)}
        />
        <Button type="submit" size="large" kind="primary" disabled={busy || !song}>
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
