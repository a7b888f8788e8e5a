import { useEffect, useState } from 'react';
import type { FeaturedGames, SteamRegion } from '#contract/library/games.ts';
import type { PlayedGame } from '#contract/people/activity.ts';
import { formatMinutes } from '#core/format.ts';
import { gameApi } from '#core/games/gameApi.ts';
import { useGameDetails } from '#core/games/gameDetails.ts';
import { useSocial } from '#core/messages/social.ts';
import { usePresence } from '#core/people/presence.ts';
import { api } from '#core/requests/api.ts';
import { useAuth } from '#core/session/auth.ts';
import { KeyedGameIcon } from '#parts/games/GameIcon.tsx';
import { HomeFace } from '#parts/HomeFace.tsx';
import { Equaliser } from '#ui/marks/LiveSigns.tsx';
import { GamesSection } from './GamesSection.tsx';
import { GameTiles } from './GameTile.tsx';
import styles from './homeLists.module.css';

const RECENT_GAMES = 8;

const FEATURED = [
  { key: 'topSellers', title: 'Popular on Steam', hint: 'Best sellers right now' },
  { key: 'specials', title: 'On sale', hint: 'Discounted today' },
  { key: 'newReleases', title: 'New releases', hint: 'Just out' },
] as const;

/** What is there before anybody searches: what friends play, what the user has played, and what the store puts forward. */
export const HomeLists = ({ region }: { region: SteamRegion }) => (
  <>
    <FriendsPlaying />
    <RecentGames />
    <FeaturedLists region={region} />
  </>
);

function FriendsPlaying() {
  const activities = usePresence(state => state.activities);
  const friends = useSocial(state => state.friends).flatMap(friend => {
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
              <KeyedGameIcon game={game} size={40} />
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

function RecentGames() {
  const userId = useAuth(state => state.user?.id);
  const [games, setGames] = useState<readonly PlayedGame[]>([]);
  useEffect(() => {
    if (!userId) return;
    let isShown = true;
    api.userActivity(userId).then(
      played => isShown && setGames(played.toSorted((one, other) => other.minutes - one.minutes)),
      // Nobody misses a list of what they know themselves.
      () => undefined,
    );
    return () => {
      isShown = false;
    };
  }, [userId]);
  if (games.length === 0) return null;
  return (
    <GamesSection id="mine" title="Your recent games" note="last 30 days">
      <div className={styles.mine}>
        {games.slice(0, RECENT_GAMES).map(({ game, minutes }) => (
          <button key={game} type="button" onClick={() => useGameDetails.getState().open(game)}>
            <KeyedGameIcon game={game} size={40} />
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

type Featured = {
  readonly region: SteamRegion;
  /** Null: the store has none, or did not answer. */
  readonly lists: FeaturedGames | null;
};

function FeaturedLists({ region }: { region: SteamRegion }) {
  const [featured, setFeatured] = useState<Featured>();
  useEffect(() => {
    let isWanted = true;
    const show = (lists: FeaturedGames | null) => {
      const isEmpty = !lists || Object.keys(lists).length === 0;
      if (isWanted) setFeatured({ region, lists: isEmpty ? null : lists });
    };
    gameApi.gameFeatured(region).then(show, () => show(null));
    return () => {
      isWanted = false;
    };
  }, [region]);

  // Prices of another region are never shown meanwhile.
  if (featured?.region !== region) {
    return (
      <p className={styles.note} role="status">
        Loading Steam's lists…
      </p>
    );
  }
  const { lists } = featured;
  if (!lists) {
    return <p className={styles.note}>Steam's lists are not available right now. Search still works.</p>;
  }
  return FEATURED.map(({ key, title, hint }) => {
    const cards = lists[key] ?? [];
    return (
      cards.length > 0 && (
        <GamesSection key={key} id={key} title={title} note={hint} count={cards.length}>
          <GameTiles cards={cards} />
        </GamesSection>
      )
    );
  });
}
