/*
 * Fills the games page before a search with three independent parts, each of which gets its own
 * data. Friends' games come from the live presence state, the user's games from their play
 * history, and the featured lists from the Steam API for the given region. The first two disappear
 * when they have nothing to show, while the featured lists explain in a note why they are missing.
 * Clicking a friend's game or one of the user's own opens it by name in the shared details store.
 */
import type { SteamRegion } from '#contract/library/games.ts';
import type { PlayedGame } from '#contract/people/activity.ts';
import { gameApi } from '#core/games/gameApi.ts';
import { useGameDetails } from '#core/games/gameDetails.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { useFriends } from '#core/people/friends.ts';
import { usePresence } from '#core/people/presence.ts';
import { formatMinutes } from '#core/text/format.ts';
import { GameIcon } from '#parts/games/GameIcon.tsx';
import { HomeFace } from '#parts/HomeFace.tsx';
import { Equaliser } from '#ui/marks/LiveSigns.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { usePlayedGames } from './details/useGameFacts.ts';
import { GamesSection } from './GamesSection.tsx';
import { GameTiles } from './GameTile.tsx';
import styles from './homeLists.module.css';

const MAX_RECENT_GAMES = 8;

/**
 * Each key has two uses: it picks the list out of the API's answer, and it is the id under which
 * the section's collapsed state is saved. Renaming one would therefore also forget that state. `as
 * const` keeps the keys as literal types, so that they can index the answer.
 */
const FEATURED = [
  { key: 'topSellers', title: 'Popular on Steam', hint: 'Best sellers right now' },
  { key: 'specials', title: 'On sale', hint: 'Discounted today' },
  { key: 'newReleases', title: 'New releases', hint: 'Just out' },
] as const;

/**
 * Used both when loading fails and when all the lists come back empty.
 */
const NO_LISTS = "Steam's lists are not available right now. Search still works.";

/** Shown before a search: what friends are playing, the user's own games, and the store's featured lists. */
export const HomeLists = ({ region }: { region: SteamRegion }) => (
  <>
    <FriendsPlaying />
    <RecentGames />
    <FeaturedLists region={region} />
  </>
);

function FriendsPlaying() {
  const activities = usePresence(state => state.activities);
  // Pairs each friend with their current game and drops friends without one in the same pass. With
  // Ann playing Chess and Bob playing nothing, the result is one pair, and the section counts 1.
  const friends = useFriends().flatMap(friend => {
    const game = activities[friend.id];
    return game ? [{ friend, game }] : [];
  });
  if (friends.length === 0) return null;
  return (
    <GamesSection id="friends" title="Friends playing now" count={friends.length}>
      <div className={styles.playing}>
        {friends.map(({ friend, game }) => (
          <button
            key={friend.id}
            type="button"
            className="lit-card"
            onClick={() => useGameDetails.getState().open(game)}
          >
            <span className={styles.icon}>
              <GameIcon game={game} size={40} />
              <HomeFace person={friend} size={24} />
            </span>
            <span className="grow">
              <b className="truncate">{friend.displayName}</b>
              <small className="truncate">{game}</small>
            </span>
            <Equaliser />
          </button>
        ))}
      </div>
    </GamesSection>
  );
}

/**
 * Sorts before cutting, so that the games with the least play time are the ones left out: of ten
 * games, the two with the fewest minutes. `toSorted` makes a copy, which leaves the loaded data in
 * its own order.
 */
const getMostPlayed = (games: readonly PlayedGame[]) =>
  games.toSorted((one, other) => other.minutes - one.minutes).slice(0, MAX_RECENT_GAMES);

function RecentGames() {
  // If loading fails, the list is just missing, because users know their own games.
  const games = usePlayedGames().data ?? [];
  // Also true while the games are still loading, so the section appears once there is something in
  // it.
  if (games.length === 0) return null;
  return (
    <GamesSection id="mine" title="Your recent games" note="last 30 days">
      <div className={styles.mine}>
        {getMostPlayed(games).map(({ game, minutes }) => (
          <button key={game} type="button" onClick={() => useGameDetails.getState().open(game)}>
            <GameIcon game={game} size={40} />
            <span className="grow">
              <b className="truncate">{game}</b>
              <small>{formatMinutes(minutes)} played</small>
            </span>
          </button>
        ))}
      </div>
    </GamesSection>
  );
}

function FeaturedLists({ region }: { region: SteamRegion }) {
  // The region is the key, so choosing another store currency loads the lists again.
  const featured = useLoaded(region, {
    async load() {
      const lists = await gameApi.gameFeatured(region);
      // A list missing from the answer counts as empty, and empty lists are dropped so that no
      // section has a heading without games. If none are left, the result is an empty array, for
      // which the note is given below.
      return FEATURED.map(list => ({ ...list, cards: lists[list.key] ?? [] })).filter(
        ({ cards }) => cards.length > 0,
      );
    },
    getErrorText: () => NO_LISTS,
  });
  return (
    <Loaded
      from={featured}
      loading={
        <p className={styles.note} role="status">
          Loading Steam's lists…
        </p>
      }
      empty={<p className={styles.note}>{NO_LISTS}</p>}
    >
      {lists =>
        lists.map(({ key, title, hint, cards }) => (
          <GamesSection key={key} id={key} title={title} note={hint} count={cards.length}>
            <GameTiles cards={cards} />
          </GamesSection>
        ))
      }
    </Loaded>
  );
}
