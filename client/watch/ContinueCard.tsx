/*
 * Renders a saved title with its progress and offers two ways on: tracking it in detail, which is
 * left to the parent, or marking it as finished right here. Marking goes through useAction, which
 * supplies the busy state of the button and the outcome shown below it. The card keeps no copy of
 * the title, so it changes only when the parent passes another pick.
 */
import { Check } from 'lucide-react';
import { useAction } from '#core/actions/useAction.ts';
import { Button } from '#ui/controls/Button.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { getProgressText, type SavedTitle } from './continueWatching.ts';
import { WatchPoster } from './kit/WatchPoster.tsx';
import { WATCH_FAILED, watchApi } from './watchApi.ts';
import styles from './watchPanel.module.css';

type ContinueCardProps = {
  pick: SavedTitle;
  onTrack(): void;
  /** Called after the title was marked as watched. */
  onWatched(): Promise<void>;
};

/** The title that the user was watching last. */
export function ContinueCard({ pick, onTrack, onWatched }: ContinueCardProps) {
  const { collection, entry } = pick;
  const { busy, outcome, run } = useAction();
  const markWatched = () =>
    run({ errorText: WATCH_FAILED }, async () => {
      // Sends the whole entry with only its status replaced, so the other saved values go along
      // unchanged.
      await watchApi.progress(collection.id, { ...entry, status: 'finished' });
      // Runs only after the save has succeeded. It is awaited inside the action, so the action
      // also covers the parent's refresh, after which the parent may pick another title.
      await onWatched();
    });
  return (
    <section className={joinClasses('stage', styles.continue)} aria-label="Continue watching">
      <div className={styles.about}>
        <span className="overline">Continue watching</span>
        <h2 className="heading">{entry.title}</h2>
        <p>{getProgressText(pick)}</p>
        <div className={styles.actions}>
          <Button kind="primary" onClick={onTrack}>
            Track progress
          </Button>
          <Button
            busy={busy && 'Saving...'}
            // The button marks the whole series, but the card names only one episode. So the tooltip explains it.
            data-tip={entry.kind === 'tv' ? 'Marks the whole series' : undefined}
            onClick={markWatched}
          >
            <Check />
            Mark watched
          </Button>
        </div>
        {outcome && <OutcomeLine {...outcome} />}
      </div>
      <WatchPoster poster={entry.poster} title={entry.title} className={styles.picture} />
    </section>
  );
}
