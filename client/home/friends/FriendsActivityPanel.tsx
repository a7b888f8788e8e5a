/*
 * Splits one activity history into games and watched titles, and lists the part that the segmented
 * control selects. An entry counts as watched if it has a `watch`, and the same test later decides
 * its icon, its picture and what a click opens. The summary and the three counts come from the
 * whole history, so they stay the same when another part is selected.
 */
import { Clapperboard, Gamepad2 } from 'lucide-react';
import { useState } from 'react';
import { useGameDetails } from '#core/games/gameDetails.ts';
import { openWatchActivity } from '#core/navigation/watchTarget.ts';
import { useFriends } from '#core/people/friends.ts';
import { usePresenceStatus } from '#core/people/presence.ts';
import { useAuth } from '#core/session/auth.ts';
import { useSettings } from '#core/settings/settings.ts';
import { AvatarWithPresence } from '#parts/AvatarWithPresence.tsx';
import type { ActivityFeedEntry } from '#parts/activity/activityFeed.ts';
import { useActivityHistory } from '#parts/activity/useActivityHistory.ts';
import { WatchActivityArt } from '#parts/activity/WatchActivityArt.tsx';
import { GameIcon } from '#parts/games/GameIcon.tsx';
import { ResizableSidebar } from '#parts/ResizableSidebar.tsx';
import { Segmented } from '#ui/controls/Segmented.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { LiveDot } from '#ui/marks/LiveSigns.tsx';
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { Skeleton } from '#ui/notices/Skeleton.tsx';
import styles from './activityPanel.module.css';

/** The games that friends are playing now, and what they have played and watched recently. */
export default function FriendsActivityPanel() {
  const userId = useAuth(state => state.user?.id ?? '');
  const friends = useFriends();
  const { entries, isKnown, error, reload } = useActivityHistory('friends', userId, friends);
  const side = useSettings(state => state.membersSide);
  const [kind, setKind] = useState<'all' | 'games' | 'watched'>('all');
  // The two filters are opposites, so each entry is in exactly one list and both counts add up to
  // the one for All.
  const watched = entries.filter(({ watch }) => watch);
  const games = entries.filter(({ watch }) => !watch);
  const shown = { all: entries, games, watched }[kind];
  // `Loaded` gets undefined while the history isn't known and there is nothing to show, so that an
  // empty list isn't taken for a final answer too early. Entries that are there before that are
  // shown at once. In the list, watched entries are keyed by their own ID and games by person and
  // game, which relies on at most one game entry for the same person and game.
  return (
    <ResizableSidebar panel="activity" side={side} className={styles.panel}>
      <aside className={`sheet ${styles.sheet}`} aria-label="Friends' activity">
        <header>
          <h2 className="heading">Friends' activity</h2>
          <Summary entries={entries} />
          <Segmented
            label="Activity type"
            value={kind}
            onChange={setKind}
            choices={[
              [
                'all',
                <>
                  All <small>{entries.length}</small>
                </>,
              ],
              [
                'games',
                <>
                  <Gamepad2 className="icon-small" /> Games <small>{games.length}</small>
                </>,
              ],
              [
                'watched',
                <>
                  <Clapperboard className="icon-small" /> Watched <small>{watched.length}</small>
                </>,
              ],
            ]}
          />
        </header>
        <Loaded
          from={{ data: isKnown || shown.length > 0 ? shown : undefined, error, reload }}
          loading={<Skeleton rows={5} />}
          empty={<Quiet isForWatched={kind === 'watched'} />}
        >
          {shown => (
            <ul className="scroll">
              {shown.map(entry => (
                <li key={entry.watch ? `watch:${entry.watch.id}` : `${entry.member.id}::${entry.game}`}>
                  <Entry entry={entry} />
                </li>
              ))}
            </ul>
          )}
        </Loaded>
      </aside>
    </ResizableSidebar>
  );
}

/**
 * Live entries take precedence over the total. With 7 entries of which 2 are being played, this
 * says "2 live right now"; once none is, it says "7 shared moments".
 */
function Summary({ entries }: { entries: readonly ActivityFeedEntry[] }) {
  // This counts entries, not people, so a friend with two live entries adds 2.
  const live = entries.filter(({ playing }) => playing).length;
  if (live > 0) {
    return (
      <p>
        <LiveDot /> {live} live right now
      </p>
    );
  }
  return <p>{entries.length > 0 ? `${entries.length} shared moments` : 'Nothing shared yet'}</p>;
}

/**
 * The watched list has its own text because it has to explain which titles can appear. All and
 * Games share the other one.
 */
const Quiet = ({ isForWatched }: { isForWatched: boolean }) =>
  isForWatched ? (
    <EmptyHint
      emoji="🎬"
      text={
        <>
          No shared watched activity yet.
          <br />
          Friends' titles marked watched and selected episodes from the last 30 days appear here when activity
          sharing allows it. Older unrecorded watches aren't backfilled.
        </>
      }
    />
  ) : (
    <EmptyHint
      emoji="🌙"
      text={
        <>
          It's quiet for now.
          <br />
          Your friends' shared games and recently watched titles appear here, even after they go offline.
        </>
      }
    />
  );

/** A click opens the game or title, if its details are available. */
function Entry({ entry }: { entry: ActivityFeedEntry }) {
  const { member, game, playing, timeLabel, watch } = entry;
  // This hook is needed for each entry, which is why an entry is a component of its own: hooks
  // can't be called in the `map` callback of the list.
  const status = usePresenceStatus(member);
  // For a game this is falsy, and `canOpen` then rests on the missing `watch`. A watched title
  // whose `tmdbId` is null can't be opened, so its button is disabled and its tooltip says that
  // there are no details.
  const isKnownTitle = watch && watch.tmdbId !== null;
  const canOpen = !watch || isKnownTitle;
  // `getState()` reaches the store at the moment of the click, so the entry doesn't subscribe to
  // it.
  const open = () => (watch ? openWatchActivity(watch) : useGameDetails.getState().open(game));
  const title = () => {
    if (!watch) return `About ${game}`;
    return isKnownTitle ? `View ${watch.title}` : `${watch.title} · details unavailable`;
  };
  // The capital letter matters: JSX would take a lowercase name for an HTML element.
  const Kind = watch ? Clapperboard : Gamepad2;
  // A game called "Chess" reads "Playing Chess" while it is live and "Played Chess" afterwards.
  // For a watched entry, `game` is shown as it is, without a verb.
  return (
    <button
      type="button"
      className={joinClasses(styles.entry, playing && `lit-card ${styles.live}`)}
      title={title()}
      disabled={!canOpen}
      onClick={open}
    >
      <AvatarWithPresence person={member} status={status} size={36} />
      <span className="grow">
        <b className="truncate">{member.displayName}</b>
        <span className={styles.what}>
          <Kind className="icon-tiny" />
          <span className="truncate">{watch ? game : `${playing ? 'Playing' : 'Played'} ${game}`}</span>
        </span>
        <small>{timeLabel}</small>
      </span>
      {watch ? (
        <WatchActivityArt activity={watch} />
      ) : (
        <span className={styles.game}>
          <GameIcon game={game} size={46} />
        </span>
      )}
    </button>
  );
}
