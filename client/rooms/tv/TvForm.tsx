import { Link } from 'lucide-react';
import { type FormEvent, useId } from 'react';
import type { TvQueueItem } from '#contract/loungeHub.ts';
import type { Opaque } from '#contract/opaque.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Glass } from '#ui/glass/Glass.tsx';
import { TvQueueRow } from './TvQueueRow.tsx';
import styles from './tv.module.css';

type TvFormProps = {
  readonly link: string;
  onLink(link: string): void;
  /** True while a change to the current video is being sent. */
  readonly busy: boolean;
  /** True while videos are being added, which takes a while for a playlist. */
  readonly isAdding: boolean;
  readonly queue: readonly TvQueueItem[];
  readonly userId: string;
  onPlay(): void;
  onAdd(): void;
  onVote(id: Opaque): void;
  onRemove(id: Opaque): void;
};

/** Lets the user play or queue a link, and lists the queued videos. */
export function TvForm(props: TvFormProps) {
  const { link, onLink, busy, isAdding, queue, userId, onPlay, onAdd, onVote, onRemove } = props;
  const titleId = useId();
  const submit = (event: FormEvent) => {
    event.preventDefault();
    onPlay();
  };
  // The videos with the most votes are first. Videos with equal votes keep the order in which they were added.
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
        <Button disabled={busy} busy={isAdding && 'Add to queue'} onClick={onAdd}>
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
