/*
 * Draws the form that sends a song request to the DJ. It holds no state of its own: the text, its
 * setter and the submit handler come from `useDj` in the dialog, so typed text survives a switch
 * to the other tab.
 */
import { Play } from 'lucide-react';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import styles from './music.module.css';
import type { useDj } from './useDj.ts';

const MAX_REQUEST_LENGTH = 300;

/**
 * `busy` is not part of `useDj`. The dialog takes it from the action it shares with the uploaded
 * tracks.
 */
type AskDjProps = Pick<ReturnType<typeof useDj>, 'request' | 'setRequest' | 'ask'> & {
  readonly busy: boolean;
};

export function AskDj({ request, setRequest, ask, busy }: AskDjProps) {
  return (
    <>
      <form className={styles.ask} onSubmit={ask}>
        <Field
          aria-label="Song name or link"
          placeholder="Song name or link…"
          maxLength={MAX_REQUEST_LENGTH}
          value={request}
          onChange={event => setRequest(event.target.value)}
        />
        <Button type="submit" size="large" kind="primary" disabled={busy || !request.trim()}>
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
