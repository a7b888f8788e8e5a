/*
 * Builds the profile content that the full card and the hover card share. The presence of
 * `onClose` decides which it is: with it come call, friend, status and join controls, without it
 * the same facts are shown smaller and read-only. Live state is read from the stores by the
 * person's id, while the extras are loaded separately and may still be null. The parts run from
 * the head through the current activity to the theme song and notes.
 */
import { Disc3 } from 'lucide-react';
import { useState } from 'react';
import type { SpotifyActivity } from '#contract/people/presence.ts';
import { canVisitDens, useDenVisit } from '#core/navigation/denVisit.ts';
import { useFriend } from '#core/people/friends.ts';
import type { Person } from '#core/people/person.ts';
import { PRESENCE_LABELS, useInMyRoom, usePresence, usePresenceStatus } from '#core/people/presence.ts';
import { useProfileExtras } from '#core/people/useProfileExtras.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { useAuth } from '#core/session/auth.ts';
import { GameIcon } from '#parts/games/GameIcon.tsx';
import { GameLink } from '#parts/games/GameLink.tsx';
import { SteamLink } from '#parts/games/SteamLink.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { Equaliser } from '#ui/marks/LiveSigns.tsx';
import { StatusDot } from '#ui/people/StatusDot.tsx';
import { NowLine } from '../NowLine.tsx';
import { CallButtons } from './CallButtons.tsx';
import { FriendButton } from './FriendButton.tsx';
import { ProfileExtrasSection } from './ProfileExtrasSection.tsx';
import { ProfileHead } from './ProfileHead.tsx';
import styles from './profileCard.module.css';
import { StatusPicker } from './StatusPicker.tsx';

/**
 * The optional `onClose` is also the switch between the two forms of the card, so passing it turns
 * the controls on.
 */
type ProfileCardBodyProps = {
  person: Person;
  /** Called when the user opens something outside the card. Without this function, the card has no controls. */
  onClose?(): void;
};

/** The content of the full card and of the one shown on hover. */
export function ProfileCardBody({ person, onClose }: ProfileCardBodyProps) {
  const { id } = person;
  const isSelf = useAuth(({ user }) => user?.id === id);
  // The user's own card never counts as a friend's, so it gets no call buttons and no way to join
  // a room.
  const isFriend = useFriend(id) !== undefined && !isSelf;
  const presence = usePresenceStatus(person);
  const inRoom = useInMyRoom(id);
  // The extras are null until they are available, and the parts that need them must allow for
  // that. `reload` is handed to the notes, which call it after a change.
  const { extras, reload } = useProfileExtras(id);
  // Has the same meaning as testing `onClose` itself. Places that pass the function on test it
  // directly, so that the type checker knows it is defined.
  const isInteractive = onClose !== undefined;
  return (
    <div className={joinClasses(isInteractive && 'scroll', styles.body)}>
      <ProfileHead
        person={person}
        extras={extras}
        isSmall={!isInteractive}
        isViewable={isInteractive}
        dot={<StatusDot status={presence} label={PRESENCE_LABELS[presence]} />}
        actions={
          onClose &&
          !isSelf &&
          (isFriend ? <CallButtons person={person} onCalled={onClose} /> : <FriendButton person={person} />)
        }
      >
        <NowLine extras={extras} />
        {inRoom && (
          <p className={styles.inRoom} data-testid="profile-in-my-room">
            🏡 In My Room
          </p>
        )}
      </ProfileHead>
      {onClose && isSelf && <StatusPicker />}
      <CurrentActivity person={person} isFriend={isFriend} inRoom={inRoom} onClose={onClose} />
      {isInteractive && extras && <ProfileExtrasSection userId={id} extras={extras} reload={reload} />}
    </div>
  );
}

/**
 * The friend and room flags are passed in, so that the head and this section work from the same
 * values.
 */
type CurrentActivityProps = ProfileCardBodyProps & {
  isFriend: boolean;
  inRoom: boolean;
};

/** Shows what a person is doing now, then their description and roles. Renders nothing if there is none of this. */
function CurrentActivity({ person, isFriend, inRoom, onClose }: CurrentActivityProps) {
  const { id, displayName, customStatus, roles, role, accentColor } = person;
  // Both maps are keyed by user id. Selecting just this person's entry means that changes to other
  // people don't render the card again.
  const game = usePresence(({ activities }) => activities[id]);
  const track = usePresence(({ spotifyActivities }) => spotifyActivities[id]);
  // Acting on an activity takes both a friend and a card with controls, so the hover card never
  // offers it.
  const canAct = isFriend && onClose !== undefined;
  // Joining also needs the person to be in their room and this client to be able to visit. It
  // implies `canAct`, so `onClose` is defined wherever the join button is drawn.
  const canJoin = canAct && inRoom && canVisitDens();
  // Uses the list of roles if it has entries. Otherwise the single `role` becomes a list of one,
  // with its name as the id and the accent colour as its colour: an empty list and the role
  // "Helper" give one entry named "Helper". With neither, the list is empty and the section is
  // left out.
  const shownRoles = roles?.length ? roles : role ? [{ id: role, name: role, color: accentColor }] : [];

  // Absent parts are falsy and are filtered out, so the length counts only sections that will be
  // shown. The sections need keys because they are rendered from an array.
  const now = [
    game && (
      <section key="game">
        <h3>Activity</h3>
        <div className={styles.line}>
          <GameLink game={onClose && game} className={`grow ${styles.line}`}>
            <GameIcon game={game} size={onClose ? 40 : 32} />
            <span className="grow">
              <small>Playing</small>
              <b className="truncate">{game}</b>
            </span>
          </GameLink>
          {canAct && <SteamLink game={game} />}
        </div>
      </section>
    ),
    canJoin && (
      <section key="room">
        <h3>In their room</h3>
        <Button
          kind="warm"
          block
          data-testid="profile-join-room"
          onClick={() => {
            // The visit isn't awaited. The card closes straight away, whether or not the visit
            // succeeds.
            void useDenVisit.getState().visit(id, displayName);
            onClose();
          }}
        >
          🏡 Join {displayName}'s room
        </Button>
      </section>
    ),
  ].filter(Boolean);
  // Built in the same way as `now`, but rendered without a wrapper, so that these sections come
  // straight after the music.
  const about = [
    customStatus && (
      <section key="about">
        <h3>About Me</h3>
        <p className="text">{customStatus}</p>
      </section>
    ),
    shownRoles.length > 0 && (
      <section key="roles">
        <h3>{shownRoles.length > 1 ? 'Roles' : 'Role'}</h3>
        <ul className={styles.roles}>
          {shownRoles.map(({ id: roleId, name, color }) => (
            <li key={roleId} style={{ '--role': color ?? 'var(--text-muted)' }}>
              <span className="truncate">{name}</span>
            </li>
          ))}
        </ul>
      </section>
    ),
  ].filter(Boolean);
  // The music track isn't in either list, so it needs its own test. Without this return, a person
  // with nothing to show would get an empty panel.
  if (now.length === 0 && !track && about.length === 0) return null;
  return (
    <div className={styles.panel}>
      {now.length > 0 && <div>{now}</div>}
      {track && <Listening track={track} />}
      {about}
    </div>
  );
}

/**
 * The title, artist and album are cut off when they are too long, and the title can still be read
 * in full in its tooltip. A missing artist gets a replacement text, while a missing album is left
 * out.
 */
const Listening = ({ track: { title, artist, album, artwork } }: { track: SpotifyActivity }) => (
  <section>
    <h3>
      <Disc3 className="icon-tiny" /> Listening to Spotify
    </h3>
    <div className={styles.line}>
      <Cover artwork={artwork} />
      <span className="grow">
        <b className="truncate" title={title}>
          {title}
        </b>
        <small className="truncate">{artist || 'Unknown artist'}</small>
        {album && <small className="truncate">{album}</small>}
      </span>
      <Equaliser />
    </div>
  </section>
);

/** The album cover, or a disc icon if there is none. */
function Cover({ artwork }: Pick<SpotifyActivity, 'artwork'>) {
  // Holds the address of the cover that failed, not just a flag. When the track changes, the new
  // address differs from the failed one, so its picture is tried without resetting anything.
  const [broken, setBroken] = useState<string>();
  return (
    <span className={styles.cover} aria-hidden="true">
      {artwork && artwork !== broken ? (
        <img src={getMediaUrl(artwork)} alt="" onError={() => setBroken(artwork)} />
      ) : (
        <Disc3 />
      )}
    </span>
  );
}
