import { Link } from 'lucide-react';
import { type FormEvent, useId, useState } from 'react';
import type { TvQueueItem } from '#contract/loungeHub.ts';
import type { Opaque } from '#contract/opaque.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Glass } from '#ui/glass/Glass.tsx';
import { TvQueueRow } from './TvQueueRow.tsx';
import styles from './tv.module.css';

type TvFormProps = {
  readonly link: string;
  onLink(link: string): void;
  /** A change of what plays is on its way. */
  readonly busy: boolean;
  readonly queue: readonly TvQueueItem[];
  readonly userId: string;
  onPlay(): void;
  onAdd(): Promise<void>;
  onVote(id: Opaque): void;
  onRemove(id: Opaque): void;
};

/** What plays next: a link for now or later, and what waits already. */
export function TvForm({ link, onLink, busy, queue, userId, onPlay, onAdd, onVote, onRemove }: TvFormProps) {
  const titleId = useId();
  const [isAdding, setAdding] = useState(false);
  const submit = (event: FormEvent) => {
    event.preventDefault();
    onPlay();
  };
  // A playlist takes a while to be read: a second press would add it twice.
  async function add() {
    setAdding(true);
    await onAdd();
    setAdding(false);
  }
  // The most wanted first; equals stay as they came.
  const ordered = queue.toSorted((a, b) => b.voterIds.length - a.voterIds.length);
  return (
    <Glass className={styles.form}>
      <form onSubmit={submit}>
        <label className="field">
          <Link className="icon-small" />
          <input
            id="lounge-youtube-link"
            type="url"
            required
            placeholder="YouTube video or playlist link"
            aria-label="YouTube video or playlist link"
            value={link}
            onChange={event => onLink(event.target.value)}
          />
        </label>
        <Button kind="primary" type="submit" disabled={busy}>
          Play
        </Button>
        <Button disabled={busy || isAdding} onClick={add}>
          Add to queue
        </Button>
      </form>
      {ordered.length > 0 && (
        <>
          <h3 id={titleId}>Up next</h3>
          <ol aria-labelledby={titleId}>
            {ordered.map(entry => (
              <TvQueueRow
                key={String(entry.id)}
                entry={entry}
                mine={entry.addedBy === userId}
                voted={entry.voterIds.includes(userId)}
                onVote={() => onVote(entry.id)}
                onRemove={() => onRemove(entry.id)}
              />
            ))}
          </ol>
        </>
      )}
    </Glass>
  );
}
