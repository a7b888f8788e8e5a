/*
 * Shows a feed of shared activity as cards, with what is being played now above what is over. The
 * entries come from the activity history hook through the props, and the only state kept here is
 * the selected filter. That filter narrows just the recent part. Each card leads to a watched
 * title or to a member's profile.
 */
import { useState } from 'react';
import { openDialog } from '#core/navigation/screens.ts';
import { openWatchActivity } from '#core/navigation/watchTarget.ts';
import { usePresenceStatus } from '#core/people/presence.ts';
import { AvatarWithPresence } from '#parts/AvatarWithPresence.tsx';
import type { ActivityFeedEntry } from '#parts/activity/activityFeed.ts';
import type { useActivityHistory } from '#parts/activity/useActivityHistory.ts';
import { WatchActivityArt } from '#parts/activity/WatchActivityArt.tsx';
import { GameIcon } from '#parts/games/GameIcon.tsx';
import { GameLink } from '#parts/games/GameLink.tsx';
import { Chip } from '#ui/controls/Chip.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { Tag } from '#ui/marks/Tag.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { Skeleton } from '#ui/notices/Skeleton.tsx';
import styles from './activityTab.module.css';

/**
 * The props are exactly what the hook returns, so a change to its result reaches this component
 * through the types.
 */
type ActivityTabProps = ReturnType<typeof useActivityHistory>;

export default function ActivityTab({ entries, isKnown, error, reload }: ActivityTabProps) {
  const [filter, setFilter] = useState<'all' | 'played' | 'watched'>('all');
  // Entries that are playing are left out of the filters and their counts. With two playing and
  // three recent entries, one of them watched, the chips say All 3, Played 2 and Watched 1.
  const playing = entries.filter(entry => entry.playing);
  const recent = entries.filter(entry => !entry.playing);
  const watched = recent.filter(({ watch }) => watch);
  const played = recent.filter(({ watch }) => !watch);
  const shown = { all: recent, played, watched }[filter];
  const filters = [
    ['all', `All ${recent.length}`],
    ['played', `Played ${played.length}`],
    ['watched', `Watched ${watched.length}`],
  ] as const;
  // The general text also serves the played filter.
  const nothing =
    filter === 'watched'
      ? 'No shared watched activity in the last 30 days.'
      : 'Shared moments from the last 30 days will appear here.';
  // The data passed to Loaded is undefined only while the history isn't known and the filtered
  // list is empty. Entries that are already there are therefore shown before the history is
  // complete, and the empty text can't appear too early.
  return (
    <>
      {playing.length > 0 && (
        <section>
          <h3 className="section-label">
            <span className="grow">Playing now · {playing.length}</span>
            <Tag kind="live">Live</Tag>
          </h3>
          <Cards entries={playing} />
        </section>
      )}
      <section>
        <h3 className="section-label">
          <span className="grow">Recently</span>
          <small>Not live</small>
        </h3>
        {recent.length > 0 && (
          <div className={styles.filters}>
            {filters.map(([kind, label]) => (
              <Chip key={kind} aria-pressed={kind === filter} onClick={() => setFilter(kind)}>
                {label}
              </Chip>
            ))}
          </div>
        )}
        <Loaded
          from={{ data: isKnown || shown.length > 0 ? shown : undefined, error, reload }}
          loading={<Skeleton rows={4} />}
          empty={<p className={styles.nothing}>{nothing}</p>}
        >
          {shown => <Cards entries={shown} />}
        </Loaded>
      </section>
    </>
  );
}

/**
 * A watched entry has its own id. A game has none, so its key joins the member and the game, which
 * must be a unique pair within one list.
 */
const Cards = ({ entries }: { entries: readonly ActivityFeedEntry[] }) => (
  <ul>
    {entries.map(entry => (
      <Card
        key={entry.watch ? `watch:${entry.watch.id}` : `${entry.member.id}::${entry.game}`}
        entry={entry}
      />
    ))}
  </ul>
);

/** Pressing the card opens the watched title or the player's profile. Pressing the game's picture opens the game. */
function Card({ entry: { member, game, playing, timeLabel, watch } }: { entry: ActivityFeedEntry }) {
  const status = usePresenceStatus(member);
  // A watched title without a TMDB id has no details to open, so its button is disabled. A game
  // entry can always be opened, because it leads to the profile.
  const canOpen = !watch || watch.tmdbId !== null;
  // Also tells the user why the button of a title without an id is disabled.
  const title = () => {
    if (!watch) return `View ${member.displayName}'s profile`;
    return watch.tmdbId === null ? `${watch.title} · details unavailable` : `View ${watch.title}`;
  };
  return (
    <li className={joinClasses(styles.card, playing && `lit-card ${styles.live}`)}>
      <button
        type="button"
        title={title()}
        disabled={!canOpen}
        onClick={({ currentTarget }) =>
          watch
            ? openWatchActivity(watch)
            : openDialog('profileCard', { person: member, anchor: currentTarget.getBoundingClientRect() })
        }
      >
        <AvatarWithPresence person={member} status={status} size={36} />
        <span className="grow">
          <b className="truncate">{member.displayName}</b>
          <span className="truncate">{watch ? game : `${playing ? 'Playing' : 'Played'} ${game}`}</span>
          <small className="truncate">{timeLabel}</small>
        </span>
      </button>
      {watch ? (
        <WatchActivityArt activity={watch} />
      ) : (
        <GameLink game={game}>
          <GameIcon game={game} size={42} />
        </GameLink>
      )}
    </li>
  );
}
