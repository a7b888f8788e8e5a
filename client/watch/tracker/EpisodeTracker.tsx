/*
 * Lets the user pick a season of a show and mark its episodes as watched. The seasons load first,
 * one of them is selected, and only then are its episodes requested. Presses in `Season` become
 * marks, which `useEpisodeMarks` queues, lays over the saved episodes for immediate display, and
 * passes to `onChange` once no save is running. The parent has to set `busy` during a save and
 * supply the updated `entry` by the time it ends, because the queued marks are dropped then.
 */
import { Check } from 'lucide-react';
import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import type { TrackedEpisode, TvEpisode, TvSeason, WatchEntry } from '#contract/library/watch.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { formatCount } from '#core/text/format.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { Progress } from '#ui/marks/Progress.tsx';
import { Failure } from '#ui/notices/Failure.tsx';
import { LongList } from '#ui/rows/LongList.tsx';
import { useStableCallback } from '../useStableCallback.ts';
import { watchErrorText as getErrorText, watchApi } from '../watchApi.ts';
import { getEpisodeText } from '../watchTexts.ts';
import { EpisodeCard } from './EpisodeCard.tsx';
import styles from './episodes.module.css';
import {
  applyMarks,
  type EpisodeMarks,
  getAiring,
  getLastSeason,
  getNextEpisode,
  getVisibleSeason,
  MAX_EPISODES,
} from './episodes.ts';

type EpisodeTrackerProps = {
  /** ID of the show in the catalogue. */
  tmdbId: number;
  /**
   * The title as last saved. Marks still in the queue aren't part of it.
   */
  entry: WatchEntry;
  /**
   * True while a save is running. Its return to false is what tells the queue that the save is
   * over.
   */
  busy: boolean;
  /** Receives the changes to save, in the order they were made. */
  onChange(pressed: readonly EpisodeMarks[]): void;
};

const NONE: readonly TrackedEpisode[] = [];

/**
 * Returns the watched episodes, including changes that aren't saved yet. Only one save runs at a time, so changes made
 * during a save are sent with the next one.
 */
function useEpisodeMarks({ entry, busy, onChange }: Omit<EpisodeTrackerProps, 'tmdbId'>) {
  // The marks not yet known to be saved. Each press creates a new array, because the effect below
  // tells by identity whether anything was added.
  const [pressed, setPressed] = useState<readonly EpisodeMarks[]>([]);
  // The array last handed to `onChange`. Kept in a ref, since nothing on screen depends on it.
  const sent = useRef<readonly EpisodeMarks[]>(null);
  // An effect event always sees the current `onChange` without being a dependency. If a new
  // callback reran the effect before `busy` had become true, the marks just sent would be taken
  // for saved and dropped.
  const send = useEffectEvent((marks: readonly EpisodeMarks[]) => {
    sent.current = marks;
    onChange(marks);
  });
  // Press A sends [A]. If B is pressed during that save, the queue becomes [A, B], a different
  // array, so all of it is sent when `busy` ends. A goes out twice, which works because a mark
  // states the wanted result instead of flipping it. If nothing was added, the arrays are
  // identical and the queue is emptied. That also happens after a failed save, so the display
  // returns to what `entry` holds.
  useEffect(() => {
    if (busy || pressed.length === 0) return;
    if (sent.current === pressed) setPressed([]);
    else send(pressed);
  }, [busy, pressed]);
  // Applies the marks oldest first, on top of the saved episodes.
  const watched = useMemo(
    () => pressed.reduce(applyMarks, entry.watchedEpisodes ?? NONE),
    [pressed, entry.watchedEpisodes],
  );
  // The limit counts unsaved marks too, and reaching it exactly is allowed. Refused marks go
  // straight to `onChange` and never enter the queue, so the display doesn't change.
  const addMarks = (marks: EpisodeMarks) => {
    // Too many episodes are refused immediately, without waiting for a running save.
    if (applyMarks(watched, marks).length > MAX_EPISODES) onChange([marks]);
    else setPressed(before => [...before, marks]);
  };
  return [watched, addMarks] as const;
}

export function EpisodeTracker({ tmdbId, ...props }: EpisodeTrackerProps) {
  const { entry } = props;
  // Read from the entry only once, at the start. Later saves don't move the user to another
  // season.
  const [chosen, setChosen] = useState(() => getLastSeason(entry));
  const seasons = useLoaded(`${tmdbId}`, { load: () => watchApi.seasons(tmdbId), getErrorText });
  // Undefined until the seasons have loaded. The result, not `chosen`, decides which season is
  // displayed and requested.
  const season = seasons.data && getVisibleSeason(seasons.data, chosen);
  // The key holds both numbers, for example "100 2" for season 2 of show 100, so each season has
  // its own. Without a season the key is null, and the 0 below merely satisfies the type.
  const episodes = useLoaded(season ? `${tmdbId} ${season.number}` : null, {
    load: () => watchApi.episodes(tmdbId, season?.number ?? 0),
    getErrorText,
  });
  const [tracked, addMarks] = useEpisodeMarks(props);
  // Episodes can't be requested without seasons, so an error there comes first. Retrying then
  // reloads whichever of the two failed.
  const { error, reload } = seasons.error ? seasons : episodes;
  // Shown only if `watchedEpisodes` is missing. An empty list is truthy and means that episodes
  // are already tracked one by one, so it hides the hint.
  const checkpoint = getEpisodeText(entry) ?? (entry.status === 'finished' && 'whole show marked watched');
  return (
    <section aria-label="Episode tracker">
      <div className={styles.head}>
        <div className="grow">
          <b className="heading">{`${formatCount(tracked.length, 'episode')} tracked`}</b>
          <small>Across all seasons, including specials</small>
        </div>
        {season && seasons.data && (
          <Select
            size="small"
            lead="Season"
            aria-label="Episode season"
            value={`${season.number}`}
            choices={seasons.data.map(({ number, name, episodeCount }) => ({
              value: `${number}`,
              text: `${name} (${formatCount(episodeCount, 'episode')})`,
            }))}
            onChange={number => setChosen(Number(number))}
          />
        )}
      </div>
      {!entry.watchedEpisodes && checkpoint && (
        <p className="hint">
          {`Previous record: ${checkpoint}. It did not record individual episodes, so none are guessed. Selecting episodes replaces that checkpoint with your exact selections.`}
        </p>
      )}
      {error && <Failure text={error} action="Retry episodes" onRetry={reload} />}
      {!seasons.data && !seasons.error && <p className={styles.note}>Loading seasons...</p>}
      {seasons.data?.length === 0 && (
        <p className={styles.note}>TMDB has no seasons listed for this show yet.</p>
      )}
      {season && !episodes.data && !error && <p className={styles.note}>Loading episodes...</p>}
      {season && episodes.data && !error && (
        <Season
          key={season.number}
          season={season}
          episodes={episodes.data.episodes}
          tracked={tracked}
          onMark={addMarks}
        />
      )}
    </section>
  );
}

type SeasonProps = {
  onMark(marks: EpisodeMarks): void;
  season: TvSeason;
  episodes: readonly TvEpisode[];
  /**
   * Covers all seasons, not only this one.
   */
  tracked: readonly TrackedEpisode[];
};

const getNumbers = (episodes: readonly TvEpisode[]) => episodes.map(({ number }) => number);

/**
 * Shows the progress of one season, its bulk actions and its episodes. Both the bulk buttons and
 * the cards end in `mark`, which adds the season number. The tracker gives this component the
 * season as its key, so switching seasons mounts it afresh.
 */
function Season({ season: { number: season, name }, episodes, tracked, onMark }: SeasonProps) {
  // Episode numbers repeat in each season. Without the filter, a watched S1 E3 would also tick S2
  // E3.
  const watched = useMemo(
    () => new Set(tracked.filter(one => one.season === season).map(({ episode }) => episode)),
    [tracked, season],
  );
  const items = useMemo(() => episodes.map(episode => ({ id: episode.number, episode })), [episodes]);
  // Counts listed episodes instead of the size of the set. If 11 are tracked but only 10 are still
  // listed, this gives 10 / 10 and not 11 / 10.
  const done = episodes.filter(({ number }) => watched.has(number)).length;
  const aired = episodes.filter(episode => getAiring(episode) === 'aired');
  const next = getNextEpisode(episodes, watched);

  const mark = (numbers: readonly number[], isWatched: boolean) =>
    onMark({ season, episodes: numbers, isWatched });
  // Handed to memoized cards, which would all render again if the function changed with each
  // press.
  const toggle = useStableCallback((episode: number, isWatched: boolean) => mark([episode], isWatched));
  // Not `disabled`, because the button that was just pressed would lose the focus.
  const getButtonProps = (hasNoEffect: boolean, run: () => void) => ({
    'aria-disabled': hasNoEffect,
    // `aria-disabled` alone doesn't stop clicks, so the handler has to check as well.
    onClick: () => !hasNoEffect && run(),
  });
  // A season without episodes divides by 1 instead of 0 and shows no progress. `every` is true for
  // an empty list, so a season in which nothing has aired can't be marked as watched.
  return (
    <>
      <div className={styles.season}>
        <div>
          {`${done} / ${episodes.length} watched in ${name}`}
          <Progress label="Season progress" done={done / Math.max(1, episodes.length)} />
        </div>
        <div className={styles.actions}>
          <Button
            kind="quiet"
            size="small"
            {...getButtonProps(done === 0, () => mark(getNumbers(episodes), false))}
          >
            Clear season
          </Button>
          <Button
            size="small"
            {...getButtonProps(
              aired.every(({ number }) => watched.has(number)),
              () => mark(getNumbers(aired), true),
            )}
          >
            Mark season watched
          </Button>
          {next && (
            <Button kind="warm" size="small" {...getButtonProps(false, () => mark([next.number], true))}>
              <Check className="icon-small" />
              {`Mark next watched: E${next.number}`}
            </Button>
          )}
        </div>
        <p className="hint">
          Season actions only affect this season. Mark season watched includes aired episodes with a known air
          date, not upcoming episodes.
        </p>
      </div>
      {episodes.length === 0 && <p className={styles.note}>No episodes listed for this season yet.</p>}
      <LongList
        className={styles.episodes}
        items={items}
        getText={({ episode }) => episode.name}
        row={({ id, episode }) => (
          <li key={id}>
            <EpisodeCard
              season={season}
              episode={episode}
              isWatched={watched.has(episode.number)}
              onToggle={toggle}
            />
          </li>
        )}
      />
    </>
  );
}
