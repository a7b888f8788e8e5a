/*
 * Shows the games a person has played and the titles they have watched. Each list has its own
 * request and its own loading and empty states, so one can fail or be slow without holding up the
 * other. Loaded games go to a summary with totals and the most played game, followed by the full
 * list. Watched titles become buttons that open the title and then close the card.
 */
import type { ReactNode } from 'react';
import type { PlayedGame, WatchActivity } from '#contract/people/activity.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { openWatchActivity } from '#core/navigation/watchTarget.ts';
import { watchActivityText } from '#core/people/activity/watchActivityText.ts';
import { api } from '#core/requests/api.ts';
import { formatMinutes, timeAgo } from '#core/text/format.ts';
import { WatchActivityArt } from '#parts/activity/WatchActivityArt.tsx';
import { GameIcon } from '#parts/games/GameIcon.tsx';
import { GameLink } from '#parts/games/GameLink.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import styles from './activityTab.module.css';

type ProfileActivityTabProps = {
  /**
   * Identifies both requests, and is the person whose activity is fetched.
   */
  userId: string;
  /** Called when the user opens something outside the card. */
  onClose(): void;
};

export function ProfileActivityTab({ userId, onClose }: ProfileActivityTabProps) {
  // Kept separate from the watched list, so that each has its own error text.
  const games = useLoaded(userId, {
    load: () => api.userActivity(userId),
    getErrorText: () => 'Could not load game activity.',
  });
  const watched = useLoaded(userId, {
    load: () => api.userWatchActivity(userId),
    getErrorText: () => 'Could not load watched activity.',
  });
  return (
    <div className={`scroll ${styles.tab}`}>
      <Head>Recently Played</Head>
      <Loaded
        from={games}
        loading={<p className={styles.note}>Loading games…</p>}
        empty={<EmptyNote title="No recent game activity.">Games played will show up here.</EmptyNote>}
      >
        {played => <Games games={played} />}
      </Loaded>
      <Head>Recently Watched</Head>
      <Loaded
        from={watched}
        loading={<p className={styles.note}>Loading watched activity…</p>}
        empty={
          <EmptyNote title="No recent watched activity.">
            Activity is recorded when sharing is enabled with an audience.
          </EmptyNote>
        }
      >
        {activities => <Watched watched={activities} onClose={onClose} />}
      </Loaded>
    </div>
  );
}

/**
 * The period is fixed text. Nothing here filters by date, so it has to match what the server
 * returns.
 */
const Head = ({ children }: { children: ReactNode }) => (
  <div className={styles.head}>
    <h3 className="heading">{children}</h3>
    <small>Last 30 days</small>
  </div>
);

const EmptyNote = ({ title, children }: { title: string; children: ReactNode }) => (
  <p className={styles.note}>
    <b>{title}</b>
    {children}
  </p>
);

/**
 * Needs at least one game, because `reduce` without a starting value throws on an empty list. An
 * empty result must therefore end in the `empty` note and not reach this component. Game names
 * serve as keys below, so each game should appear only once.
 */
function Games({ games }: { games: readonly PlayedGame[] }) {
  // The strict comparison keeps the earlier game in a tie. With 30, 90 and 90 minutes, the second
  // game wins and the total below is 210. The winner is shown at the top and again in the list.
  const most = games.reduce((best, game) => (game.minutes > best.minutes ? game : best));
  const minutes = games.reduce((sum, game) => sum + game.minutes, 0);
  return (
    <>
      <div className={styles.sums}>
        <span>
          <b>{games.length}</b>
          {games.length === 1 ? 'Game' : 'Games'}
        </span>
        <span>
          <b>{formatMinutes(minutes)}</b>
          Played
        </span>
      </div>
      <GameLink game={most.game} className={`card ${styles.item} ${styles.most}`}>
        <GameIcon game={most.game} size={38} />
        <span className="grow">
          <small>★ Most played</small>
          <b className="truncate">{most.game}</b>
        </span>
        <b>{formatMinutes(most.minutes)}</b>
      </GameLink>
      {games.map(({ game, minutes: played, lastPlayedAt }) => (
        <GameLink key={game} game={game} className={styles.item}>
          <GameIcon game={game} size={44} />
          <span className="grow">
            <b className="truncate">{game}</b>
            <small>Last played {timeAgo(lastPlayedAt)}</small>
          </span>
          <span className={styles.time}>
            <b>{formatMinutes(played)}</b>
            <small>played</small>
          </span>
        </GameLink>
      ))}
    </>
  );
}

/**
 * A title without a `tmdbId` can't be opened, so its button is disabled and its tooltip says why.
 * For the others, the card closes only if `openWatchActivity` returns a truthy value; otherwise it
 * stays open.
 */
function Watched({ watched, onClose }: { watched: readonly WatchActivity[]; onClose(): void }) {
  return watched.map(activity => (
    <button
      key={activity.id}
      type="button"
      className={styles.item}
      disabled={activity.tmdbId === null}
      title={activity.tmdbId === null ? 'Title details unavailable' : `View ${activity.title}`}
      onClick={() => openWatchActivity(activity) && onClose()}
    >
      <WatchActivityArt activity={activity} />
      <span className="grow">
        <b className={styles.title}>{watchActivityText(activity)}</b>
        <small>{timeAgo(activity.at)}</small>
      </span>
    </button>
  ));
}
