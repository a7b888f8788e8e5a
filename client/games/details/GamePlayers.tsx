/*
 * Lists the user's own play time for a game, then the friends who play it now, then those who
 * played it before. Live presence decides who is playing now, and the activity records passed in
 * supply the past players. A friend appears in one of the two groups, never in both, because those
 * playing now are removed before the records are searched.
 */
import type { ReactNode } from 'react';
import type { GameActivityRecord, PlayedGame } from '#contract/people/activity.ts';
import type { PublicUser } from '#contract/people/session.ts';
import type { LoadedData } from '#core/loading/useLoaded.ts';
import { useFriends } from '#core/people/friends.ts';
import { usePresence } from '#core/people/presence.ts';
import { useAuth } from '#core/session/auth.ts';
import { formatMinutes, timeAgo } from '#core/text/format.ts';
import { HomeFace } from '#parts/HomeFace.tsx';
import { Equaliser } from '#ui/marks/LiveSigns.tsx';
import styles from './details.module.css';
import { getPastPlayers } from './pastPlayers.ts';

type GamePlayersProps = {
  game: string;
  played: LoadedData<readonly PlayedGame[]>;
  records: readonly GameActivityRecord[];
};

/** Shows when the user and their friends played a game. */
export function GamePlayers({ game, played, records }: GamePlayersProps) {
  // Games are matched by their exact name, here and in the presence check below.
  const own = played.data?.find(one => one.game === game);
  // Stands in for the play time when the user has no entry. Loaded data without this game means no
  // play time; otherwise the error is shown, or the loading text if there is none.
  const none = played.data ? 'No play time here in the last 30 days.' : played.error || 'Loading…';
  const user = useAuth(state => state.user);
  const friends = useFriends();
  const activities = usePresence(state => state.activities);
  const playing = friends.filter(({ id }) => activities[id] === game);
  // Friends who aren't playing right now, by id. `includes` compares the objects themselves, which
  // works because `playing` is filtered from the same array.
  const others = new Map(friends.flatMap(friend => (playing.includes(friend) ? [] : [[friend.id, friend]])));
  // Accepts friends from the map and leaves out the user, who has a separate entry above. The
  // names of past players are looked up in the same map when they are drawn.
  const past = getPastPlayers(records, id => id !== user?.id && others.has(id));
  return (
    <div className={styles.players}>
      {user && (
        <>
          <h3>You</h3>
          <ul>
            <Player person={user}>
              {own
                ? `Played ${formatMinutes(own.minutes)} in the last 30 days · ${timeAgo(own.lastPlayedAt)}`
                : none}
            </Player>
          </ul>
        </>
      )}
      {playing.length + past.length > 0 && (
        <>
          <h3>Friends</h3>
          <ul>
            {playing.map(friend => (
              <Player key={friend.id} person={friend} isPlaying>
                Playing now
              </Player>
            ))}
            {past.map(({ userId, minutes, lastPlayedAt }) => (
              <Player key={userId} person={others.get(userId)}>
                {formatMinutes(minutes)} · {timeAgo(lastPlayedAt)}
              </Player>
            ))}
          </ul>
        </>
      )}
    </div>
  );
}

type PlayerProps = {
  /**
   * Undefined is allowed because a lookup in a map may find nothing. The name is then left empty.
   */
  person: PublicUser | undefined;
  isPlaying?: boolean;
  children: ReactNode;
};

const Player = ({ person, isPlaying, children }: PlayerProps) => (
  <li className={isPlaying ? 'lit-card' : undefined}>
    <HomeFace person={person} size={32} />
    <span className="grow">
      <b className="truncate">{person?.displayName}</b>
      <small>{children}</small>
    </span>
    {isPlaying && <Equaliser />}
  </li>
);
